import { computed, onUnmounted, reactive, ref, watch } from 'vue'
import {
  asTaken,
  draftPath,
  finish,
  isUnfinished,
  keepSafely,
  removeMedia,
  type Prepare,
  type Unsaved,
} from '@/blocks/media/keeping'
import { mediaWithIds, notePlace, saveMedia } from '@/blocks/media/media-table'
import { newRecord, type Circumstances, type MediaRecord } from '@/blocks/media/records'
import { getDefaultProject } from '@/blocks/pickers/default-project'
import { usePosition } from '@/blocks/position'
import { isElsewhere } from '@/blocks/position/distance'
import { onLeft, useDraft } from '@/blocks/records'
import { getNowDate } from '@/common/dates'
import { showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { mapService } from '@/common/settings'
import { askUser, tellUser } from '@/platform/dialogs'
import { readFile, removeFiles } from '@/platform/file-store'
import { addressOf, followPlace, presentPlace, seekAgain, type Place } from '@/platform/location'
import { onShow, useSeen } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import type { MediaKind } from './kinds'

interface CaptureForm extends Circumstances {
  title: string
  address: string
}

/** The draft of a capture page. */
interface UnsavedPage extends Unsaved {
  /** Of photos it is only the description. */
  form: Partial<CaptureForm>
  /** Older drafts keep in their form what their photos lack, except for these. */
  settled?: string[]
}

const nowhere = { latitude: '', longitude: '' }

export const fullPhone =
  '手机存储空间不足，拍摄的内容还没有存入手机，关闭应用就会丢失。请清理手机空间后点“保存”，或直接点“上传”。'

/**
 * What a capture page holds: photos or a video, with one description for all. Each has the time, place and project of
 * its own capture, and only its user changes them. The form says what a photo would have that is taken now. Of a video
 * there is but one, so once it is there the form tells of that, and can be corrected.
 *
 * All stands on the phone from the moment of capture, and is there again when the page was left unsaved.
 */
export function useCapture(kind: MediaKind, prepare: Prepare) {
  const userId = getStorage('user_id')
  const draft = draftPath(kind.type, userId)
  // It has no draft of its own, but is kept together with what was captured.
  const { record: form, preset } = useDraft<CaptureForm>('', {
    ...{ title: '', projectId: '', projectName: '', collectTime: '', address: '' },
    ...nowhere,
  })
  const captured = ref<{ record: MediaRecord; address: string }[]>([])
  const saved = new Set<string>()
  /** Settles when the last capture has its place, or has waited long enough for it. */
  let placing: Promise<void> | undefined
  const seen = useSeen()

  const records = () => captured.value.map(({ record }) => record)
  const video = () => (kind.type === '2' ? records()[0] : undefined)
  const photos = () => (kind.type === '1' ? records() : [])
  const unsaved = () => records().filter(({ id }) => !saved.has(id))

  usePosition()
  const opened = open().catch(console.error)
  onShow(comeUp)
  watch(
    () => (seen.value && !video() ? (presentPlace() ?? nowhere) : undefined),
    (place) => place && showPlace(place),
    { immediate: true },
  )
  watch([form, captured], () => keepUnsaved(), { deep: true })
  // At once: the list below shows what has been saved.
  watch(seen, (isSeen) => isSeen || correctSaved(), { flush: 'sync' })
  onLeft(() => unsaved().length || removeFiles([draft]))
  onUnmounted(() => captured.value.forEach(({ address }) => URL.revokeObjectURL(address)))

  /** Writes what the app has found out. What was typed stands. */
  const learn = (news: Partial<CaptureForm>) => preset((shown) => Object.assign(shown, news))

  /** Writes what its user has asked for, in the place of what was typed. */
  function take(news: Partial<CaptureForm>) {
    Object.assign(form, news)
    learn(news)
  }

  async function open() {
    const left = await readFile<UnsavedPage>(draft)
    if (!left?.records.length) return learn({ title: left?.form.title ?? '' })
    // The phone may have ended the app when they had been saved and still stood in the draft.
    const inTable = await mediaWithIds(left.records.map(({ id }) => id)).catch(() => [])
    const records = left.records.filter(({ id }) => !inTable.some((one) => one.id === id))
    if (!records.length) return
    const files = await Promise.all(records.map(({ localPath }) => readFile(localPath)))
    const found = records.flatMap((record, index) => {
      const file = files[index]
      return file ? [{ record: reactive(record), file }] : []
    })
    for (const { record, file } of found) {
      if (!left.settled?.includes(record.id)) fillGaps(record, left.form)
      show(record, file)
    }
    learn(video() ? left.form : { title: left.form.title })
    comeUp()
    for (const { record } of found) if (!record.latitude) void follow(record)
    showToast('已恢复上次未保存的内容')
    void finishAll(found)
  }

  /** The phone may have ended the app before the smaller files were made. */
  async function finishAll(left: { record: MediaRecord; file: Blob }[]) {
    for (const { record, file } of left) if (await isUnfinished(record)) await makeSmaller(record, file)
  }

  /** Runs when the page comes into sight. */
  function comeUp() {
    const project = projectOfUser()
    if (!video()) learn({ collectTime: getNowDate(), ...project })
    else if (!form.projectId) learn(project)
    for (const photo of photos()) if (!photo.projectId) Object.assign(photo, project)
  }

  /** Its user has been to choose another one. That may be for the next photo, or because the last one has a wrong one. */
  async function takeProject() {
    const project = projectOfUser()
    if (!project.projectId) return
    take(project)
    const others = photos().filter(({ projectId }) => projectId !== project.projectId)
    const question = `已拍的${others.length}张照片属于其他项目，是否也改为“${project.projectName}”？`
    const texts = { confirmText: '一起修改', cancelText: '保留原项目' }
    if (others.length && (await askUser(question, texts)))
      for (const photo of others) Object.assign(photo, project)
  }

  function showPlace(place: Place | typeof nowhere) {
    const isKnown = !!place.latitude && !isElsewhere(form, place)
    learn(isKnown ? place : { ...place, address: '' })
    if (place.latitude && !form.address) void writeAddress(place as Place)
  }

  async function writeAddress(place: Place) {
    const address = await addressOf(place, mapService)
    if (address && !isElsewhere(form, place)) learn({ address })
  }

  /** Takes the time and the position anew. */
  function getLocation() {
    seekAgain()
    if (video()) return showToast('视频保留录制时的时间和位置，可以手动修改')
    take({ collectTime: getNowDate(), ...nowhere, address: '' })
    showPlace(presentPlace() ?? nowhere)
  }

  /** Adds what the camera gave. */
  async function add(file: Blob) {
    const { projectId, projectName } = form
    const record = reactive(newRecord(kind.type, '', { projectId, projectName }))
    const { collectTime } = record
    // What was corrected of the last video says nothing of this one.
    if (video()) take({ collectTime, ...nowhere, address: '' })
    else learn({ collectTime })
    const before = records()
    show(record, file)
    placing = follow(record)
    await keep(asTaken(record, file))
    await drop(before.filter(({ id }) => !records().some((one) => one.id === id)))
    await makeSmaller(record, file)
  }

  /** Gives a capture the place of its own moment. The phone may find that when it has been saved, and its page left. */
  const follow = (record: MediaRecord) =>
    followPlace(Date.parse(record.collectTime.replace(' ', 'T')), (place) => {
      if (record === video()) showPlace(place)
      else Object.assign(record, asTexts(place))
      correctVideo()
      if (saved.has(record.id)) void notePlace(record).catch(console.error)
    })

  /** A video is what its form says. */
  function correctVideo() {
    const { projectId, projectName, collectTime } = form
    Object.assign(video() ?? {}, { projectId, projectName, collectTime, ...asTexts(form) })
  }

  async function makeSmaller(record: MediaRecord, taken: Blob) {
    const smaller = await finish(record, taken, prepare)
    const shown = captured.value.find((one) => one.record.id === record.id)
    if (!smaller || !shown) return
    URL.revokeObjectURL(shown.address)
    shown.address = URL.createObjectURL(smaller)
    // The draft stays as it is: by now it may be that of the next visit.
    if (!(await keepSafely({}))) await tellUser(fullPhone, { lasting: true })
  }

  function show(record: MediaRecord, file: Blob) {
    // A new video takes the place of the one before.
    captured.value = [...captured.value, { record, address: URL.createObjectURL(file) }].slice(-kind.limit)
  }

  async function remove(index: number) {
    const [{ record }] = captured.value.splice(index, 1)
    await keepUnsaved()
    await drop([record])
  }

  /** Its user has no use for these any more, also where a failed upload has saved them. */
  const drop = (gone: MediaRecord[]) => gone.length && removeMedia(...gone).catch(console.error)

  /** The photos of which the form says something else, with their numbers. */
  const apart = computed(() =>
    photos()
      .map((photo, index) => ({ ...photo, number: index + 1 }))
      .filter(
        (photo) =>
          photo.projectId !== form.projectId ||
          photo.collectTime.slice(0, 10) !== form.collectTime.slice(0, 10) ||
          (form.latitude && (!photo.latitude || isElsewhere(photo, form))),
      ),
  )

  const keepUnsaved = () => (saved.size && !unsaved().length ? removeFiles([draft]) : keep())

  /** Writes files together with the draft that they belong to. A description can wait there for its first photo. */
  async function keep(files: Record<string, unknown> = {}): Promise<boolean> {
    // What an earlier visit has left is part of it.
    await opened
    correctVideo()
    const left: UnsavedPage = { form: video() ? form : { title: form.title }, records: unsaved() }
    return keepSafely({ ...files, [draft]: JSON.parse(JSON.stringify(left)) })
  }

  /** Everything on the page, as the media table is to have it. */
  function completed(): MediaRecord[] {
    correctVideo()
    return records().map((record) => Object.assign(record, { title: form.title, userId }))
  }

  /** Enters everything in the media table, for the list below to show; false when the phone has no room for it. */
  async function savePic(): Promise<boolean> {
    await placing
    const all = completed()
    if (!(await keepSafely({}, () => saveMedia(all)))) return false
    await closeDraft()
    return true
  }

  /** After a failed upload the page still corrects what has been saved, which can be uploaded from its list, too. */
  function correctSaved() {
    const waiting = completed().filter(({ id, isUpload }) => saved.has(id) && isUpload === '1')
    if (waiting.length && form.title) void saveMedia(waiting).catch(console.error)
  }

  /** Everything is in the media table or on the platform: the next visit starts empty. */
  async function closeDraft() {
    for (const { id } of records()) saved.add(id)
    await removeFiles([draft]).catch(console.error)
    askReload()
  }

  return { form, captured, records, apart, add, remove, takeProject, getLocation, savePic, closeDraft }
}

function projectOfUser() {
  const { id, name } = getDefaultProject()
  return { projectId: id, projectName: name }
}

const asTexts = ({ latitude, longitude }: Pick<Circumstances, 'latitude' | 'longitude'>) => ({
  latitude: String(latitude),
  longitude: String(longitude),
})

function fillGaps(record: MediaRecord, form: Partial<CaptureForm>): void {
  const { projectId = '', projectName = '', latitude = '', longitude = '' } = form
  if (!record.projectId) Object.assign(record, { projectId, projectName })
  if (!record.latitude) Object.assign(record, asTexts({ latitude, longitude }))
}
