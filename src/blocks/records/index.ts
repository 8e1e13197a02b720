import { onScopeDispose, reactive, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { latest, RequestFailure } from '@/common/helper'
import { isRecord } from '@/common/util'
import { onShow } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { useEntries, type Belonging } from './entries'

export { isAdded, keyOf } from './row-keys'

/** What a page does with the draft of its record; the rest happens by itself. */
interface Entered<R> {
  /** Writes into the record what the app knows by itself. It is no entry, and never replaces one. */
  preset: (fill: (record: R) => unknown) => void
  /** The platform has taken what was entered: its draft goes. */
  sent: () => void
  hasEntries: () => Promise<boolean>
}

/** A record of the platform on a page. */
export interface Loaded<R> extends Entered<R> {
  /** Missing until it has arrived; what the user enters is written into it, and it goes back whole. */
  readonly record: R | undefined
  readonly failed: boolean
  /** Asks for the record again; what was entered stays. False when it did not come. */
  load: () => Promise<boolean>
  /** The platform has taken these fields alone. */
  saved: (names: string[]) => void
}

export interface RecordOptions<R> extends Partial<Pick<Belonging<R>, 'step' | 'rowKey'>> {
  /** Completes a record that has arrived, before anything entered is laid over it. */
  prepare?: (record: R) => unknown
}

/**
 * Loads a record, each time its page is shown until it is there, and keeps what is entered into it as a draft until
 * it is sent or its `status` has changed:
 *
 *     const id = getStorage('DAILYWORK_ID')
 *     const plan = useRecord(id, () => request<Plan>('orvex/js/dailywork/detail', { id }))
 */
export function useRecord<R extends object>(
  id: MaybeRefOrGetter<unknown>,
  ask: () => Promise<R | null | undefined> | R | undefined,
  { prepare, step = statusOf, rowKey }: RecordOptions<R> = {},
): Loaded<R> {
  const { record, arrive, preset, sent, saved, hasEntries } = useEntries<R>({
    of: () => toValue(id),
    step,
    rowKey,
  })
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

  return reactive({ record, failed, load, preset, sent, saved, hasEntries }) as Loaded<R>
}

const statusOf = (record: object) => (record as { status?: unknown }).status

/** A form that starts empty. */
export interface Started<R> extends Entered<R> {
  readonly record: R
  /** Settles when what an earlier visit left stands in the record. */
  readonly restored: Promise<void>
}

/** What is entered about the record with this id, without being part of it. It waits until it is sent. */
export function useDraft<R extends object>(id: unknown, blank: R): Started<R> {
  const { record, show, arrive, preset, sent, hasEntries } = useEntries<R>({ of: () => id, step: () => '' })
  show(blank)
  return { record: record.value!, restored: arrive(blank), preset, sent, hasEntries }
}

/** The form for a new record. It survives the app's end, and is dropped when its user leaves it. */
export function useNewRecord<R extends object>(blank: R): Started<R> {
  const form = useDraft('', blank)
  const userId = getStorage('user_id')
  // Whom another user's login sends away has not left.
  onScopeDispose(() => userId === getStorage('user_id') && form.sent())
  return form
}
