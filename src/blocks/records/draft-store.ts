import { del, delMany, entries, get, set } from 'idb-keyval'
import { now } from '@/platform/clock'
import { tellUser } from '@/platform/dialogs'
import { lastingStore } from '@/platform/lasting-store'
import { canSeal, seal, unseal, type Sealed } from '@/platform/secure-store'
import type { Change } from './changes'

/** What somebody has entered and not sent. It can hold ID numbers, so it stands on the phone sealed. */
export interface Draft {
  /** Where the record stood; at another step the draft means nothing. */
  step: string
  change: Change
}

interface Kept {
  time: number
  sealed: Sealed
}

const store = lastingStore('drafts')
const lifetime = 7 * 86_400_000
/** The JSON texts of the drafts that were met since the start, also of those that found no room. */
const known = new Map<string, Promise<string | undefined>>()
let writing: Promise<unknown> | undefined
let toldOfFullPhone = false

export async function readDraft(name: string): Promise<Draft | undefined> {
  if (!known.has(name))
    known.set(
      name,
      read(name).catch(() => undefined),
    )
  const text = await known.get(name)
  return text ? (JSON.parse(text) as Draft) : undefined
}

/** Without a draft, the one before is removed. Writes reach the disk in their order. */
export function writeDraft(name: string, draft?: Draft): void {
  const text = draft && JSON.stringify(draft)
  const before = known.get(name)
  known.set(name, Promise.resolve(text))
  if (!canSeal()) return
  writing = (writing ?? removeExpired().catch(console.warn))
    .then(async () => {
      if (text === (await before)) return
      if (text) await set(name, { time: now().getTime(), sealed: await seal(text) } satisfies Kept, store)
      else await del(name, store)
    })
    .catch(tellOfFullPhone)
}

async function read(name: string): Promise<string | undefined> {
  const kept = await get<Kept>(name, store)
  return kept && !isExpired(kept) ? unseal(kept.sealed) : undefined
}

const isExpired = ({ time }: Kept) => now().getTime() - time > lifetime

async function removeExpired(): Promise<void> {
  const expired = (await entries<string, Kept>(store)).filter(([, kept]) => isExpired(kept))
  await delMany(
    expired.map(([name]) => name),
    store,
  )
}

function tellOfFullPhone(error: unknown): void {
  console.warn('draft not kept', error)
  if (toldOfFullPhone) return
  toldOfFullPhone = true
  void tellUser('手机存储空间不足，填写的内容无法暂存在手机上。可以继续填写，提交之前请不要关闭应用。')
}
