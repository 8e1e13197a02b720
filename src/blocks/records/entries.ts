import { computed, onScopeDispose, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import {
  discard,
  isOnItsWay,
  onUploaded,
  recall,
  releaseCaptures,
  releaseDiscarded,
  takeLinks,
  uploadingText,
} from '@/blocks/media/form-captures'
import { showToast } from '@/common/helper'
import { editMarked, marksIn, withoutMarks } from '@/common/capture-marks'
import '@/common/session'
import type { NewForm } from '@/common/lost-answer'
import { isChosen } from '@/common/util'
import { now } from '@/platform/clock'
import { usePage, useSeen } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { become, changedSinceSave, withChanges, type FieldChanges } from './changes'
import { draftsOf, openDrafts, textOfDrafts, writeDrafts, type Draft } from './draft-store'
import { copyOf, nameAllRows, type Fields } from './row-keys'

/** What a page says of its draft, beside the id of the record. */
export interface Belonging<R> {
  /** The name of a form that several pages show; others are known by their route. */
  form?: string
  /** The step at which the record stands. */
  step?: (record: R) => unknown
  /** The presets that say what the entries are about: they join the draft with the first entry. */
  about?: (keyof NoInfer<R> & string)[]
  /** The fields that this record has for good, whatever was entered while it lacked them. */
  lasting?: (record: R) => string[]
  /** What the page itself notes, such as a clock that runs. It stays when its user gives up the entries. */
  noted?: (keyof NoInfer<R> & string)[]
}

/** Typing is written at once, and then in these intervals. */
const writeEvery = 300

/** One field of what a ref holds, as a ref of its own. */
const partOf = <Whole extends object, Name extends keyof Whole>(whole: Ref<Whole>, name: Name) =>
  computed({
    get: () => whole.value[name],
    set: (part) => (whole.value = { ...whole.value, [name]: part }),
  })

/** A record with what its user has entered laid over it, and the draft that keeps the latter. */
export function useEntries<R extends object>(
  idOf: () => unknown,
  { form = usePage().route, step, about = [], lasting, noted = [] }: Belonging<R>,
) {
  const userId = getStorage('user_id')
  const nameOfDraft = () => (isChosen(idOf()) ? `${userId}/${form}/${idOf()}` : '')
  const record = shallowRef<R>()
  /** The record as it came, with its presets. */
  let base: R | undefined
  /** Missing until an earlier draft has been looked for. */
  const place = shallowRef<{ name: string; step: string }>()
  const draft = computed(() => place.value && draftsOf(place.value.name)[place.value.step])
  /** The draft that this page has read or written last, and the text of its own changes at that moment. */
  let last: { draft?: Draft; text: string } = { text: '' }
  /** The fields that a save has sent without an answer. */
  let unsure: string[] = []
  /** The lists that the platform has saved since the record came. */
  let saved: string[] = []
  const restoredAt = ref<number>()
  /** What is remembered of sending it: one value, as each change of it is written at once. */
  const sending = shallowRef<NewForm>({})
  const [unansweredSince, awaitsRetry] = [partOf(sending, 'unansweredSince'), partOf(sending, 'awaitsRetry')]
  const seen = useSeen()
  let pause: ReturnType<typeof setTimeout> | undefined
  let isTyping = false

  // Read while the record is on its way.
  void openDrafts(nameOfDraft())
  watch(record, changed, { deep: true })
  // Another page that shows this form has gone on with it. What is being typed on this one wins.
  watch(draft, (newer) => {
    if (newer !== last.draft && !(seen.value && changeText() !== last.text)) restore(base!)
  })
  onUploaded(() => deliver())
  // At once: the next page may read the draft, and in the background the phone may end the app.
  watch([seen, sending], write, { flush: 'sync' })
  onScopeDispose(write)

  function change(): FieldChanges | undefined {
    const shown = record.value as Fields
    const entered = base && changedSinceSave(base as Fields, shown, unsure, saved)
    if (entered) for (const name of about) entered.fields[name] = { value: shown[name] }
    return entered
  }

  const changeText = () => JSON.stringify(change()) ?? ''

  const isNoted = (name: string) => (noted as string[]).includes(name)
  const isOnlyNoted = (entered?: FieldChanges) => Object.keys(entered?.fields ?? {}).every(isNoted)

  function changed() {
    isTyping = !!pause
    if (pause) return
    write()
    pause = setTimeout(() => {
      pause = undefined
      if (isTyping) changed()
    }, writeEvery)
  }

  function write() {
    if (!place.value) return
    const entered = change()
    const text = JSON.stringify(entered) ?? ''
    if (isOnlyNoted(entered)) restoredAt.value = undefined
    const isWritten =
      text === last.text &&
      unansweredSince.value === last.draft?.unansweredSince &&
      awaitsRetry.value === last.draft?.awaitsRetry
    if (!isWritten) {
      const { name, step } = place.value
      const draft = { text, time: now().getTime(), ...sending.value }
      last = { text, draft: text ? draft : undefined }
      writeDrafts(name, { ...draftsOf(name), [step]: last.draft })
    }
    releaseDiscarded(textOfDrafts)
  }

  function show(arrived: R, entered?: FieldChanges) {
    nameAllRows(arrived)
    base = arrived
    const next = withChanges(copyOf(arrived) as Fields, entered)
    if (record.value) become(record.value as Fields, next)
    else record.value = reactive(next) as R
  }

  function restore(arrived: R) {
    const left = draft.value && (JSON.parse(draft.value.text) as FieldChanges)
    for (const name of lasting?.(arrived) ?? []) delete left?.fields[name]
    unsure = left?.whole ?? []
    show(arrived, left)
    trustArrived()
    last = { draft: draft.value, text: changeText() }
    restoredAt.value = isOnlyNoted(change()) ? undefined : draft.value?.time
    sending.value = { unansweredSince: draft.value?.unansweredSince, awaitsRetry: draft.value?.awaitsRetry }
    deliver()
    void recall(marksIn(JSON.stringify(record.value)))
  }

  const deliver = () => record.value && takeLinks(record.value)

  /** A field that has come as it was sent has been saved. */
  function trustArrived() {
    const isSaved = (name: string) => {
      const [sent, has] = [record.value, base].map((one) => JSON.stringify((one as Fields)[name]))
      return sent === has
    }
    unsure = unsure.filter((name) => !isSaved(name))
  }

  /** Takes a record that has arrived. What was entered stays with the step at which it was. */
  async function arrive(arrived: R): Promise<void> {
    const next = { name: nameOfDraft(), step: String(step?.(arrived) ?? '') }
    await openDrafts(next.name)
    if (next.name === place.value?.name && next.step === place.value.step) {
      show(arrived, change())
      saved = []
      return trustArrived()
    }
    write()
    saved = []
    // A form that stood there from the start may have taken presets and entries meanwhile.
    const early = base && !place.value ? { base, entered: change() } : undefined
    place.value = next
    restore(early?.base ?? arrived)
    if (early?.entered) become(record.value as Fields, withChanges(record.value as Fields, early.entered))
  }

  function preset(fill: (record: R) => unknown): void {
    if (!base) return
    const filled = copyOf(base)
    fill(filled)
    show(filled, change())
  }

  async function save(send: () => Promise<unknown>, names = Object.keys(record.value!)): Promise<boolean> {
    const shown = record.value as Fields
    if (marksIn(JSON.stringify(shown)).some(isOnItsWay)) {
      showToast(uploadingText)
      return false
    }
    // Presets stay what they are, also those that come while the request runs.
    const entered = Object.keys(change()?.fields ?? {}).filter((name) => names.includes(name))
    const taken = Object.fromEntries(entered.map((name) => [name, copyOf(shown[name])]))
    editMarked(taken, withoutMarks)
    unsure = [...new Set([...unsure, ...entered])]
    write()
    await send()
    unsure = unsure.filter((name) => !names.includes(name))
    saved = [...saved, ...names.filter((name) => typeof shown[name] === 'object')]
    base = { ...base!, ...taken }
    write()
    void releaseCaptures(textOfDrafts)
    return true
  }

  /** Takes away the drafts of all steps; the page keeps what it shows. */
  const forget = () => writeDrafts(nameOfDraft(), {})

  /** Without a look at what an earlier visit has left, nobody knows. */
  const waits = () =>
    !place.value ||
    !!unansweredSince.value ||
    !!awaitsRetry.value ||
    marksIn(JSON.stringify(record.value)).some((mark) => !isOnItsWay(mark))

  function sent(): void {
    unsure = []
    sending.value = {}
    if (record.value) show(copyOf(record.value))
    write()
    forget()
    void releaseCaptures(textOfDrafts)
  }

  /** False when nobody knows what the platform has: the record has to be asked for again. */
  function drop(): boolean {
    const isSure = !unsure.length
    unsure = []
    sending.value = {}
    discard(changeText())
    const left = change()
    for (const name of Object.keys(left?.fields ?? {})) if (!isNoted(name)) delete left!.fields[name]
    if (base) show(base, left)
    write()
    return isSure
  }

  async function hasEntries(names?: string[]): Promise<boolean> {
    if (names) return Object.keys(change()?.fields ?? {}).some((name) => names.includes(name))
    if (place.value) return !!change()
    await openDrafts(nameOfDraft())
    return !!change() || Object.keys(draftsOf(nameOfDraft())).length > 0
  }

  return {
    record,
    restoredAt,
    unansweredSince,
    awaitsRetry,
    waits,
    show,
    arrive,
    preset,
    save,
    sent,
    forget,
    drop,
    hasEntries,
  }
}
