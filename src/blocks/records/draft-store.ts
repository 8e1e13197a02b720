import { del, delMany, entries, get, keys, set } from 'idb-keyval'
import { shallowReactive } from 'vue'
import type { NewForm } from '@/common/lost-answer'
import { now } from '@/platform/clock'
import { tellUser } from '@/platform/dialogs'
import { lastingStore } from '@/platform/lasting-store'
import { canSeal, seal, unseal, type Sealed } from '@/platform/secure-store'

/** What somebody has entered and not sent. It can hold ID numbers, so it stands on the phone sealed. */
export interface Draft extends NewForm {
  time: number
  /** The JSON text of the changes. */
  text: string
}

/** The drafts of one user, form and record, by the steps at which the record stood. */
type Steps = Partial<Record<string, Draft>>

interface Kept {
  time: number
  sealed: Sealed
}

const store = lastingStore('drafts')
const lifetime = 7 * 86_400_000
/** The drafts that were met since the start, also those that found no room. */
const known = shallowReactive(new Map<string, Steps>())
let writing: Promise<unknown> | undefined
let toldOfFullPhone = false

/** Fetches the drafts of this name from the phone, for `draftsOf`. */
export async function openDrafts(name: string): Promise<void> {
  if (!name || known.has(name)) return
  const steps = await read(name).catch(() => ({}))
  if (!known.has(name)) known.set(name, steps)
}

export const draftsOf = (name: string): Steps =>
  Object.fromEntries(Object.entries(known.get(name) ?? {}).filter(([, draft]) => draft && isFresh(draft)))

/** Writes reach the disk in their order. Without a name nothing is kept. */
export function writeDrafts(name: string, steps: Steps): void {
  if (!name) return
  known.set(name, steps)
  if (!canSeal()) return
  writing = (writing ?? removeExpired())
    .then(async () => {
      if (!Object.values(steps).some(Boolean)) return del(name, store)
      await set(
        name,
        { time: now().getTime(), sealed: await seal(JSON.stringify(steps)) } satisfies Kept,
        store,
      )
    })
    .catch(tellOfFullPhone)
}

/** The text of all drafts that stand on the phone. */
export async function textOfDrafts(): Promise<string> {
  await Promise.all((await keys<string>(store)).map(openDrafts))
  return JSON.stringify([...known.values()])
}

async function read(name: string): Promise<Steps> {
  writing ??= removeExpired()
  const kept = await get<Kept>(name, store)
  return kept ? (JSON.parse(await unseal(kept.sealed)) as Steps) : {}
}

const isFresh = ({ time }: Draft | Kept) => now().getTime() - time <= lifetime

async function removeExpired(): Promise<void> {
  try {
    const expired = (await entries<string, Kept>(store)).filter(([, kept]) => !isFresh(kept))
    await delMany(
      expired.map(([name]) => name),
      store,
    )
  } catch (error) {
    console.warn(error)
  }
}

function tellOfFullPhone(error: unknown): void {
  console.warn('draft not kept', error)
  if (toldOfFullPhone) return
  toldOfFullPhone = true
  void tellUser('手机存储空间不足，填写的内容无法暂存在手机上。可以继续填写，提交之前请不要关闭应用。', {
    lasting: true,
  })
}
