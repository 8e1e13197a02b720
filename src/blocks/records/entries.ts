import { onScopeDispose, reactive, shallowRef, watch } from 'vue'
import '@/common/session'
import { onHide, usePage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { become, changeBetween, withChange } from './changes'
import { readDraft, writeDraft } from './draft-store'
import { copyOf, forgetKeys, isRows, nameRows, type Fields } from './row-keys'

/** What a page says of its draft. */
export interface Belonging<R> {
  /** The id of the record. */
  of: () => unknown
  /** The step at which the record stands. */
  step: (record: R) => unknown
  /** What tells the rows of the record apart from one load to the next. */
  rowKey?: (row: Fields) => unknown
}

/** Typing is written at once, and then in these intervals. */
const writeEvery = 300

/** A record with what its user has entered laid over it, and the draft that keeps the latter. */
export function useEntries<R extends object>({ of, step, rowKey = ({ id }) => id }: Belonging<R>) {
  const prefix = `${getStorage('user_id')}/${usePage().route}/`
  const nameOfDraft = () => prefix + String(of() ?? '')
  const record = shallowRef<R>()
  /** The record as it came. */
  let base: R | undefined
  /** Under this name and step the changes are written; missing until an earlier draft has been looked for. */
  let place: { name: string; step: string } | undefined
  let pause: ReturnType<typeof setTimeout> | undefined
  let unwritten = false

  const change = () => changeBetween(base, record.value)

  // Read while the record is on its way.
  void readDraft(nameOfDraft())
  watch(record, changed, { deep: true })
  onHide(write)
  onScopeDispose(write)

  function changed() {
    unwritten = true
    if (pause) return
    write()
    pause = setTimeout(() => {
      pause = undefined
      if (unwritten) changed()
    }, writeEvery)
  }

  function write() {
    if (!place || !unwritten) return
    unwritten = false
    const entered = change()
    writeDraft(place.name, entered && { step: place.step, change: entered })
  }

  function show(arrived: R, ...changes: Parameters<typeof withChange>[1][]) {
    nameRows(arrived, rowKey)
    base = arrived
    const next = changes.reduce(withChange, copyOf(arrived)) as R
    if (record.value) become(record.value as Fields, next as Fields)
    else record.value = reactive(next) as R
  }

  /** Takes a record that has arrived. What was entered at its step stays, on the page or in a draft. */
  async function arrive(arrived: R): Promise<void> {
    const next = { name: nameOfDraft(), step: String(step(arrived) ?? '') }
    const draft = next.name === place?.name ? undefined : await readDraft(next.name)
    const left = draft?.step === next.step ? draft.change : undefined
    const hasMovedOn = place && place.step !== next.step
    // A form that stood there from the start has taken its presets meanwhile.
    show(base && !place ? base : arrived, left, hasMovedOn ? undefined : change())
    if (place && place.name !== next.name) writeDraft(place.name)
    place = next
    changed()
  }

  /** Writes into the record what the app knows by itself. It counts as arrived: what the user has entered wins. */
  function preset(fill: (record: R) => unknown): void {
    if (!base) return
    const filled = copyOf(base)
    fill(filled)
    show(filled, change())
  }

  /** The platform has all that was entered so far. */
  function sent(): void {
    base = copyOf(record.value)
    if (place) writeDraft(place.name)
  }

  /** The platform has these fields as they stand; what was entered into the others still waits. */
  function saved(names: string[]): void {
    const [entered, arrived] = [record.value, base] as Fields[]
    for (const name of names) {
      const value = entered[name]
      if (isRows(value)) {
        forgetKeys(value)
        nameRows(value, rowKey)
        // They are drawn under their new keys now, not in the middle of the next word.
        entered[name] = [...value]
      }
      arrived[name] = copyOf(value)
    }
    changed()
  }

  /** Whether anything was entered, on this visit or an earlier one. */
  async function hasEntries(): Promise<boolean> {
    return !!change() || (!place && !!(await readDraft(nameOfDraft())))
  }

  return { record, show, arrive, preset, sent, saved, hasEntries }
}
