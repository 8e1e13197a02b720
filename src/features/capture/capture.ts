import { onUnmounted, reactive, ref, watch } from 'vue'
import { getNowDate } from '@/common/dates'
import { showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { chooseDefaultProject, getDefaultProject } from '@/blocks/pickers/default-project'
import { tellUser } from '@/platform/dialogs'
import { readFile, removeFiles } from '@/platform/file-store'
import { onShow } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { draftPath, keepSafely, type Draft, type Prepare } from '@/blocks/media/keeping'
import type { MediaKind } from './kinds'
import { saveMedia } from '@/blocks/media/media-table'
import { locate } from '@/blocks/position'
import { newRecord, type MediaRecord } from '@/blocks/media/records'

/** The draft of a capture page, with the ids of those whose files are still as the camera made them. */
interface CaptureDraft extends Draft {
  form: object
  raw: string[]
}

export const fullPhone =
  '手机存储空间不足，拍摄的内容还没有存入手机，关闭应用就会丢失。请清理手机空间后点“保存”，或直接点“上传”。'

/**
 * What a capture page holds: photos or a video, with one description, time, place and project for all. It stands on the
 * phone from the moment of capture, and is there again when the page was left before it was saved.
 */
export function useCapture(kind: MediaKind, prepare: Prepare) {
  const userId = getStorage('user_id')
  const draft = draftPath(kind.type, userId)
  const form = reactive({
    title: '',
    projectId: '',
    projectName: '',
    collectTime: '',
    latitude: '' as number | string,
    longitude: '' as number | string,
    address: '',
  })
  const captured = ref<{ record: MediaRecord; address: string }[]>([])
  const saved = new Set<string>()
  const raw = new Set<string>()
  /** The ids of those that an earlier visit left; the time, place and project on the page are theirs. */
  let restored: string[] = []
  let takenProjectId = ''

  void open()
  // Coming back from the camera leaves a typed name alone.
  onShow(() => getDefaultProject().id === takenProjectId || takeProject())
  watch(form, () => (unsaved().length ? keep() : undefined))
  onUnmounted(() => captured.value.forEach(({ address }) => URL.revokeObjectURL(address)))

  async function open() {
    const left = await readFile<CaptureDraft>(draft)
    if (!left?.records.length) return getLocation()
    const files = await Promise.all(left.records.map(({ localPath }) => readFile(localPath)))
    const found = left.records.flatMap((record, index) => {
      const file = files[index]
      return file ? [{ record, file }] : []
    })
    for (const id of left.raw) raw.add(id)
    for (const { record, file } of found) show(record, file)
    Object.assign(form, left.form)
    restored = left.records.map(({ id }) => id)
    showToast('已恢复上次未保存的内容')
    for (const { record, file } of found) if (raw.has(record.id)) await finish(record, file)
  }

  function takeProject() {
    const { id, name } = getDefaultProject()
    takenProjectId = id
    Object.assign(form, { projectId: id, projectName: name })
  }

  function chooseProject() {
    takenProjectId = ''
    chooseDefaultProject()
  }

  /** Takes the time and the position anew. */
  async function getLocation() {
    form.collectTime = getNowDate()
    await locate(form)
  }

  /** Adds what the camera gave. */
  async function add(file: Blob) {
    const record = newRecord(kind.type, '')
    raw.add(record.id)
    show(record, file)
    forgetEarlierVisit()
    await keep({ [record.localPath]: file })
    await finish(record, file)
  }

  async function finish(record: MediaRecord, file: Blob) {
    const files = await prepare(record, file)
    raw.delete(record.id)
    const shown = captured.value.find((one) => one.record.id === record.id)
    if (shown) {
      URL.revokeObjectURL(shown.address)
      shown.address = URL.createObjectURL(files[record.localPath])
    }
    if (!(await keep(files))) await tellUser(fullPhone)
  }

  function show(record: MediaRecord, file: Blob) {
    // A new video takes the place of the one before.
    captured.value = [...captured.value, { record, address: URL.createObjectURL(file) }].slice(-kind.limit)
  }

  function remove(index: number) {
    captured.value.splice(index, 1)
    forgetEarlierVisit()
    void (unsaved().length ? keep() : removeFiles([draft]))
  }

  /** With the last thing of an earlier visit go its time, place and project: the user may be on another site by now. */
  function forgetEarlierVisit() {
    if (!restored.length || records().some(({ id }) => restored.includes(id))) return
    restored = []
    Object.assign(form, { latitude: '', longitude: '', address: '' })
    takeProject()
    void getLocation()
  }

  const records = () => captured.value.map(({ record }) => record)
  const unsaved = () => records().filter(({ id }) => !saved.has(id))

  /** Writes files together with the draft that they belong to. */
  function keep(files: Record<string, Blob> = {}): Promise<boolean> {
    const left: CaptureDraft = { form, records: unsaved(), raw: [...raw] }
    return keepSafely({ ...files, [draft]: JSON.parse(JSON.stringify(left)) })
  }

  /** Enters everything in the media table, for the list below to show; false when the phone has no room for it. */
  async function savePic(): Promise<boolean> {
    const { title, projectId, projectName, collectTime, latitude, longitude } = form
    const about = { title, projectId, projectName, collectTime, latitude, longitude, userId }
    const all = records().map((record) => Object.assign(record, about))
    if (!(await keepSafely({}, () => saveMedia(all)))) return false
    await closeDraft()
    return true
  }

  /** Everything is in the media table or on the platform: the next visit starts empty. */
  async function closeDraft() {
    for (const { id } of records()) saved.add(id)
    await removeFiles([draft]).catch(console.error)
    askReload()
  }

  return { form, captured, records, add, remove, chooseProject, getLocation, savePic, closeDraft }
}
