import { onUnmounted, reactive, ref, watch } from 'vue'
import { draftPath, keepSafely, type Unsaved, type Prepare } from '@/blocks/media/keeping'
import { saveMedia } from '@/blocks/media/media-table'
import { newRecord, type MediaRecord } from '@/blocks/media/records'
import { chooseDefaultProject, getDefaultProject } from '@/blocks/pickers/default-project'
import { locate } from '@/blocks/position'
import { getNowDate } from '@/common/dates'
import { showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { now } from '@/platform/clock'
import { tellUser } from '@/platform/dialogs'
import { readFile, removeFiles } from '@/platform/file-store'
import { onShow } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import type { MediaKind } from './kinds'

/** The draft of a capture page, with the ids of those whose files are still as the camera made them. */
interface UnsavedPage extends Unsaved {
  form: object
  raw: string[]
  settled?: string[]
}

/** After so long, in milliseconds, the user of a page that has stayed open may be on another site. */
const longestVisit = 60 * 60_000

export const fullPhone =
  '手机存储空间不足，拍摄的内容还没有存入手机，关闭应用就会丢失。请清理手机空间后点“保存”，或直接点“上传”。'

/**
 * What a capture page holds: photos or a video, with one description for all, and one time, place and project for those
 * of a visit. It stands on the phone from the moment of capture, and is there again when the page was left unsaved.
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
  /** The ids of those from an earlier visit whose time, place and project are no longer the page's. */
  const settled = reactive(new Set<string>())
  /** When the page took its time and place; 0 while it shows those of a draft. */
  let visitBegan = now().getTime()
  let takenProjectId = ''

  void open()
  // Coming back from the camera leaves a typed name alone.
  onShow(() => getDefaultProject().id === takenProjectId || takeProject())
  watch(form, () => (unsaved().length ? keep() : undefined))
  onUnmounted(() => captured.value.forEach(({ address }) => URL.revokeObjectURL(address)))

  async function open() {
    const left = await readFile<UnsavedPage>(draft)
    if (!left?.records.length) return getLocation()
    const files = await Promise.all(left.records.map(({ localPath }) => readFile(localPath)))
    const found = left.records.flatMap((record, index) => {
      const file = files[index]
      return file ? [{ record, file }] : []
    })
    for (const id of left.raw) raw.add(id)
    for (const { record, file } of found) show(record, file)
    Object.assign(form, left.form)
    for (const id of left.settled ?? []) settled.add(id)
    visitBegan = 0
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
    if (isVisitOver()) settleEarlierVisit()
    visitBegan = now().getTime()
    form.collectTime = getNowDate()
    await locate(form)
  }

  /** Adds what the camera gave. */
  async function add(file: Blob) {
    if (isVisitOver()) void getLocation()
    const record = newRecord(kind.type, '')
    raw.add(record.id)
    show(record, file)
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
    if (isVisitOver() && !records().length) void getLocation()
    void (unsaved().length ? keep() : removeFiles([draft]))
  }

  const isVisitOver = () => now().getTime() - visitBegan > longestVisit

  /** What an earlier visit left keeps its time, place and project, and the page is free for those of this one. */
  function settleEarlierVisit() {
    stamp()
    for (const { id } of records()) settled.add(id)
    Object.assign(form, { latitude: '', longitude: '', address: '' })
    takeProject()
  }

  /** Gives what belongs to the page's visit the time, place and project that the page shows. */
  function stamp() {
    const { projectId, projectName, collectTime } = form
    const place = { latitude: String(form.latitude), longitude: String(form.longitude) }
    for (const record of records().filter(({ id }) => !settled.has(id))) {
      Object.assign(record, { projectId, projectName, collectTime, ...place })
    }
  }

  const earlier = () => records().filter(({ id }) => settled.has(id))
  const records = () => captured.value.map(({ record }) => record)
  const unsaved = () => records().filter(({ id }) => !saved.has(id))

  /** Writes files together with the draft that they belong to. */
  function keep(files: Record<string, Blob> = {}): Promise<boolean> {
    const left: UnsavedPage = { form, records: unsaved(), raw: [...raw], settled: [...settled] }
    return keepSafely({ ...files, [draft]: JSON.parse(JSON.stringify(left)) })
  }

  /** Enters everything in the media table, for the list below to show; false when the phone has no room for it. */
  async function savePic(): Promise<boolean> {
    stamp()
    const all = records().map((record) => Object.assign(record, { title: form.title, userId }))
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

  return {
    form,
    captured,
    records,
    earlier,
    add,
    remove,
    chooseProject,
    takeProject,
    getLocation,
    savePic,
    closeDraft,
  }
}
