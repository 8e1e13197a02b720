import { onUnmounted, reactive, ref, watch } from 'vue'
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
import type { MediaRecord } from '@/blocks/media/records'
import { onLeft } from '@/blocks/records'
import { showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { hasDatabaseProgram } from '@/platform/database'
import { tellUser } from '@/platform/dialogs'
import { readFile, removeFiles } from '@/platform/file-store'
import { useSeen } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { fillGaps, useCircumstances, type CaptureForm } from './circumstances'
import type { MediaKind } from './kinds'

/** The draft of a capture page. */
interface UnsavedPage extends Unsaved {
  form: Partial<CaptureForm>
  /** Of an older draft: the photos that have their own time, place and project. */
  settled?: string[]
}

const fullPhone =
  '手机存储空间不足，拍摄的内容还没有存入手机，关闭应用就会丢失。请清理手机空间后点“保存”，或直接点“上传”。'
const notLoaded =
  '应用还没有加载完整，暂时不能保存。拍摄的内容已留在手机上，不用重新拍摄，有网络后再点“保存”即可。'

/**
 * What a capture page holds: photos or a video, with one description for all. It stands on the phone from the moment of
 * capture, and is there again when the page was left unsaved.
 */
export function useCapture(kind: MediaKind, prepare: Prepare) {
  const userId = getStorage('user_id')
  const draft = draftPath(kind.type, userId)
  const captured = ref<{ record: MediaRecord; address: string }[]>([])
  const saved = new Set<string>()
  const isSaved = ({ id }: MediaRecord) => saved.has(id)
  const records = () => captured.value.map(({ record }) => record)
  const unsaved = () => records().filter((record) => !isSaved(record))
  const circumstances = useCircumstances(kind, records)
  const { form, learn, correctVideo } = circumstances
  /** Settles when the last capture has its place, or has waited long enough for it. */
  let placing: Promise<void> | undefined

  const opened = open().catch(console.error)
  watch([() => ofDraft(form), captured], () => keepUnsaved(), { deep: true })
  // At once: the list below shows what has been saved.
  watch(useSeen(), (isSeen) => isSeen || correctSaved(), { flush: 'sync' })
  onLeft(() => unsaved().length || removeFiles([draft]))
  onUnmounted(() => captured.value.forEach(({ address }) => URL.revokeObjectURL(address)))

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
    learn(ofDraft(left.form))
    circumstances.renew()
    for (const { record } of found) if (!record.latitude) void place(record)
    showToast('已恢复上次未保存的内容')
    void finishAll(found)
  }

  /** The phone may have ended the app before the smaller files were made. */
  async function finishAll(left: { record: MediaRecord; file: Blob }[]) {
    for (const { record, file } of left) if (await isUnfinished(record)) await makeSmaller(record, file)
  }

  const place = (record: MediaRecord) => circumstances.place(record, () => isSaved(record))

  /** Adds what the camera gave. */
  async function add(file: Blob) {
    const before = records()
    const record = reactive(circumstances.recordNew())
    show(record, file)
    placing = place(record)
    await keep(asTaken(record, file))
    await drop(before.filter(({ id }) => !records().some((one) => one.id === id)))
    await makeSmaller(record, file)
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

  /** Photos know all the rest themselves. */
  function ofDraft(form: Partial<CaptureForm>): Partial<CaptureForm> {
    return kind.type === '1' ? { title: form.title } : form
  }

  const keepUnsaved = () => (saved.size && !unsaved().length ? removeFiles([draft]) : keep())

  /** Writes files together with the draft that they belong to. A description can wait there for its first photo. */
  async function keep(files: Record<string, unknown> = {}): Promise<boolean> {
    // What an earlier visit has left is part of it.
    await opened
    correctVideo()
    const left: UnsavedPage = { form: ofDraft(form), records: unsaved() }
    return keepSafely({ ...files, [draft]: JSON.parse(JSON.stringify(left)) })
  }

  /** Everything on the page, as the media table is to have it. */
  function completed(): MediaRecord[] {
    correctVideo()
    for (const record of records()) {
      Object.assign(record, { title: form.title, userId })
      const { isUpload, projectId, toldProject = projectId } = record
      // It goes up anew with the project that it has by now.
      if (isUpload === '1' && toldProject !== projectId) record.uploadPath = ''
    }
    return records()
  }

  /** Enters everything in the media table, for the list below to show; tells what has prevented that. */
  async function savePic(): Promise<string | undefined> {
    await placing
    const all = completed()
    const latitudes = all.map(({ latitude }) => latitude)
    // What was captured has to stand on the phone before anybody hears that it does.
    if (!(await keepSafely({}))) return fullPhone
    if (!(await hasDatabaseProgram())) return notLoaded
    if (!(await keepSafely({}, () => saveMedia(all)))) return fullPhone
    await closeDraft()
    // The phone may have told better places while they were being saved.
    const corrected = all.filter(({ latitude }, index) => latitude !== latitudes[index])
    for (const record of corrected) void notePlace(record).catch(console.error)
    return undefined
  }

  /** After a failed upload the page still corrects what has been saved, which can be uploaded from its list, too. */
  function correctSaved() {
    const waiting = completed().filter((record) => isSaved(record) && record.isUpload === '1')
    if (waiting.length && form.title) void saveMedia(waiting).catch(console.error)
  }

  /** Everything is in the media table or on the platform: the next visit starts empty. */
  async function closeDraft() {
    for (const { id } of records()) saved.add(id)
    await removeFiles([draft]).catch(console.error)
    askReload()
  }

  return { ...circumstances, captured, records, add, remove, savePic, closeDraft }
}
