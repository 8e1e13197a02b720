import { onScopeDispose, reactive, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { uploadingText } from '@/blocks/media/form-captures'
import { complaint } from '@/common/checks'
import { latest, RequestFailure } from '@/common/helper'
import type { NewForm } from '@/common/lost-answer'
import { isRecord } from '@/common/util'
import { onShow, usePage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { useEntries, type Belonging } from './entries'
import { copyOf } from './row-keys'

export { isAdded, keyOf, nameRows, type RowName } from './row-keys'

/** What an earlier visit has left in a form. */
export interface Restored extends NewForm {
  /** When it was entered; missing when nothing has come back. */
  readonly restoredAt: number | undefined
  /** Gives up all that was entered: the record stands as it came. */
  drop: () => void
}

/** What the frame of a page needs of its record. */
export interface Shown<R> extends Restored {
  readonly record: R | undefined
  readonly failed?: boolean
}

/** What a page does with the draft of its record; the rest happens by itself. */
interface Entered<R> extends Restored {
  /** Writes into the record what the app knows by itself. It is no entry, and never replaces one. */
  preset: (fill: (record: R) => unknown) => void
  /** The platform has taken the form: its drafts go, and the photos and videos that went with it leave the phone. */
  sent: () => void
  /** Whether the platform lacks anything that was entered, or entered in these fields. */
  hasEntries: (names?: string[]) => Promise<boolean>
}

/** A record of the platform on a page. */
export interface Loaded<R> extends Entered<R> {
  /** Missing until it has arrived; what the user enters is written into it, and it goes back whole. */
  readonly record: R | undefined
  readonly failed: boolean
  /** Asks for the record again; what was entered stays. False when it did not come. */
  load: () => Promise<boolean>
  /**
   * Lets the platform keep the record, or these fields of it, while the work goes on. What the platform has not got
   * stays in the draft: the other fields, and the captures that wait. False while one of those is on its way.
   */
  save: (send: () => Promise<unknown>, names?: string[]) => Promise<boolean>
}

export interface RecordOptions<R> extends Belonging<R> {
  /** Completes a record that has arrived, before anything entered is laid over it. */
  prepare?: (record: R) => unknown
}

/**
 * Loads a record, each time its page is shown until it is there, and keeps what is entered into it as a draft for the
 * step at which it stands, usually its `status`. Without an id there is no draft.
 *
 *     const id = getStorage('DAILYWORK_ID')
 *     const plan = useRecord(id, () => request<Plan>('orvex/js/dailywork/detail', { id }))
 */
export function useRecord<R extends object>(
  id: MaybeRefOrGetter<unknown>,
  ask: () => Promise<R | null | undefined> | R | undefined,
  { prepare, step = statusOf, ...belonging }: RecordOptions<R> = {},
): Loaded<R> {
  const entries = useEntries<R>(() => toValue(id), { ...belonging, step })
  const { record, arrive } = entries
  const failed = ref(false)
  const newest = latest()

  onShow(() => (record.value ? undefined : load()))

  async function load(): Promise<boolean> {
    failed.value = false
    try {
      const arrived = await newest(Promise.resolve(ask()))
      if (isRecord(arrived)) {
        prepare?.(arrived)
        await arrive(arrived)
        return true
      }
    } catch (error) {
      if (!(error instanceof RequestFailure)) console.error(error)
      else if (error.kind === 'overtaken') return false
    }
    failed.value = true
    return false
  }

  /** The page gets the record like one that has just arrived, and so begins anew with all that follows from it. */
  async function drop(): Promise<void> {
    const isSure = entries.drop()
    beginAnew()
    if (!isSure && (await load())) beginAnew()
  }

  function beginAnew(): void {
    record.value &&= reactive(copyOf(record.value)) as R
  }

  return reactive({ ...entries, failed, load, drop }) as Loaded<R>
}

const statusOf = (record: object) => (record as { status?: unknown }).status

/** A form that starts empty. */
export interface Started<R> extends Entered<R> {
  readonly record: R
  /** Settles when what an earlier visit left stands in the record. */
  readonly restored: Promise<void>
  /** Its user wanted to send it and could not, or a photo of it could not be uploaded: who leaves it comes back. */
  waits: () => boolean
}

type StartOptions<R> = Pick<Belonging<R>, 'form' | 'about'>

/** What is entered about the record with this id, without being part of it. It waits until it is sent. */
export function useDraft<R extends object>(id: unknown, blank: R, options: StartOptions<R> = {}): Started<R> {
  return start(
    useEntries<R>(() => id, options),
    blank,
  )
}

/** The form for a new record. It survives the app's end, and is dropped when its user leaves it, unless it waits. */
export function useNewRecord<R extends object>(blank: R, options: StartOptions<R> = {}): Started<R> {
  const entries = useEntries<R>(() => 'new', options)
  onLeft(() => entries.waits() || entries.forget())
  return start(entries, blank)
}

/** Runs when the user has left the page. Whom another user's login sends away has not left. */
export function onLeft(left: () => unknown): void {
  const userId = getStorage('user_id')
  onScopeDispose(() => userId === getStorage('user_id') && left())
}

function start<R extends object>(entries: ReturnType<typeof useEntries<R>>, blank: R): Started<R> {
  const page = usePage()
  // Who wants to send it may have to wait: for a photo on its way, or for a network, without which nobody can even choose
  // what a check asks for.
  watch(complaint, (told) => {
    const mustWait = !navigator.onLine || told?.text === uploadingText
    if (told?.page?.id === page.id && mustWait) entries.awaitsRetry.value = true
  })
  entries.show(blank)
  return reactive({ ...entries, restored: entries.arrive(blank) }) as Started<R>
}
