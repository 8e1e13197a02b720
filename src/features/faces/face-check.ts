import { onScopeDispose, ref, watch } from 'vue'
import { request, showToast } from '@/common/helper'
import { hadNoAnswer } from '@/common/lost-answer'
import { askUser, hideToast } from '@/platform/dialogs'
import { useFaceCamera, type CameraId } from '@/platform/face-camera'
import { onHide, onShow, stayDuring, topPage, usePage } from '@/platform/pages'
import { allVerified, markVerified, type FacePerson } from './persons'

/** What sets one page that checks faces apart from the others. */
export interface FaceCheckKind {
  /** Who is to be verified; without it, any face that the platform knows will do. */
  persons?: () => Promise<FacePerson[] | null>
  /** The user alone is checked, and there is nothing to count. */
  alone?: true
  /** The path that compares a picture with the known faces. */
  match: string
  /** Writes down how things stand after an answer. */
  record?: (persons: FacePerson[], recognised: boolean) => Promise<unknown>
  /** Tells the user, and leads on, once that is written. */
  goOn?: (everybody: boolean) => unknown
  /** The text of the button from the second check on. */
  again: string
  /** Milliseconds from the load until the camera opens, and from the tap until the picture. */
  opensAfter: number
  posing: number
}

export type CheckState = 'loading' | 'ready' | 'capturing' | 'matching' | 'passed' | 'failed'

/** Small enough to get through a weak signal while the crew waits. */
export const pictureQuality = 40

const readyAfter = 3000

/** Checks faces one picture at a time. A picture goes to its request and nowhere else. */
export function useFaceCheck(kind: FaceCheckKind) {
  const page = usePage()
  const camera = useFaceCamera()
  const undisturbedFor = useWaiting()
  const state = ref<CheckState>('loading')
  const persons = ref<FacePerson[]>()
  const personsFailed = ref(false)
  const answered = ref(false)
  const busy = ref(false)
  /** What is left to do with the last answer. Until the platform has it, nobody shows a face again. */
  let conclude: (() => Promise<void>) | undefined

  onShow(() => (persons.value ? undefined : loadPersons()))
  onShow(async () => {
    if (state.value === 'ready') await camera.open()
    if (state.value !== 'loading') return
    const undisturbed = undisturbedFor(readyAfter)
    if ((await undisturbedFor(kind.opensAfter)) && (await camera.open()) && (await undisturbed)) beReady()
  })

  function beReady() {
    if (state.value === 'loading') state.value = 'ready'
  }

  async function openCamera(id?: CameraId) {
    if (await camera.open(id)) beReady()
  }

  async function switchCamera() {
    const isOver = state.value === 'passed' && (!persons.value || allVerified(persons.value))
    if (!isOver) await openCamera(camera.id.value ? 0 : 1)
  }

  async function loadPersons() {
    if (!kind.persons) return
    personsFailed.value = false
    const answer = await kind.persons().catch(() => null)
    if (Array.isArray(answer)) persons.value ??= answer
    personsFailed.value = !persons.value
  }

  async function check() {
    busy.value = true
    try {
      await (conclude ?? compare)()
    } finally {
      busy.value = false
      if (state.value === 'capturing' || state.value === 'matching') state.value = 'ready'
    }
  }

  async function compare() {
    const base64Str = await capture()
    if (!base64Str) return
    state.value = 'matching'
    const answer = await insist(() => request(kind.match, { base64Str }, 'POST'))
    // Who has left the page has given the check up, and may have begun another one.
    if (topPage.value === page) await takeAnswer(String(answer ?? ''))
  }

  async function capture(): Promise<string | undefined> {
    if (!(await camera.open())) return undefined
    state.value = 'capturing'
    if (!(await undisturbedFor(kind.posing))) return undefined
    const picture = camera.takePicture(pictureQuality)
    if (!picture) showToast('暂未获取到人脸识别照片,请重试！')
    return picture
  }

  async function takeAnswer(answer: string) {
    camera.release()
    const all = persons.value
    const recognised = all ? markVerified(all, answer) : !!answer
    // The rows tell who of the crew is still missing.
    state.value = recognised || (all && allVerified(all)) ? 'passed' : 'failed'
    answered.value ||= !!all || recognised
    if (!all) return
    conclude = () => writeDown(all, recognised)
    await conclude()
  }

  async function writeDown(all: FacePerson[], recognised: boolean) {
    const { record } = kind
    // Another visit begins with what this one has written.
    if (record) await stayDuring(() => insist(() => record(all, recognised)))
    conclude = undefined
    if (topPage.value === page) await kind.goOn?.(allVerified(all))
  }

  return {
    camera,
    state,
    persons,
    personsFailed,
    answered,
    busy,
    loadPersons,
    openCamera,
    switchCamera,
    check,
  }
}

/** A weak signal costs nobody a second picture. Whatever is sent here does no harm when it arrives twice. */
async function insist<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const page = topPage.value
  try {
    return await send()
  } catch (failure) {
    if (!hadNoAnswer(failure) || topPage.value !== page) throw failure
    hideToast()
    const question = '没有收到平台的回复，请到信号好的地方重试，不用重新拍照。'
    if (!(await askUser(question, { confirmText: '重试', cancelText: '稍后再试' }))) throw failure
    return insist(send)
  }
}

/** Lets a page wait, and tells whether it stayed in sight all the while: no camera opens behind the user's back. */
export function useWaiting(): (time: number) => Promise<boolean> {
  let breaks = 0
  const interrupt = () => (breaks += 1)
  watch(topPage, interrupt)
  onHide(interrupt)
  onScopeDispose(interrupt)
  return async (time) => {
    const before = breaks
    await new Promise((over) => setTimeout(over, time))
    return before === breaks
  }
}
