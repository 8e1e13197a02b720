import { onUnmounted, reactive, ref, watch } from 'vue'
import { draftPath, keepSafely, type Unsaved, type Prepare } from '@/blocks/media/keeping'
import { saveMedia } from '@/blocks/media/media-table'
import { newRecord, type Circumstances, type MediaRecord } from '@/blocks/media/records'
import { chooseDefaultProject, getDefaultProject } from '@/blocks/pickers/default-project'
import { usePosition } from '@/blocks/position'
import { kilometresBetween } from '@/blocks/position/distance'
import { onLeft } from '@/blocks/records'
import { getNowDate } from '@/common/dates'
import { showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { mapService } from '@/common/settings'
import { now } from '@/platform/clock'
import { tellUser } from '@/platform/dialogs'
import { readFile, removeFiles } from '@/platform/file-store'
import { addressOf, type Place } from '@/platform/location'
import { onShow, useSeen } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import type { MediaKind } from './kinds'
import { useKnownForm } from './known-form'

interface CaptureForm extends Circumstances {
  title: string
  address: string
}

/** The draft of a capture page, with the ids of those whose files are still as the camera made them. */
interface UnsavedPage extends Unsaved {
  form: CaptureForm
  known?: CaptureForm
  raw: string[]
  settled?: string[]
  visitBegan?: number
}

/** After so long, in milliseconds, or so far away, in kilometres, the user of an open page is on another site. */
const longestVisit = 60 * 60_000
const longestWay = 2

const nowhere = { latitude: '', longitude: '', address: '' }
const blank: CaptureForm = { title: '', projectId: '', projectName: '', collectTime: '', ...nowhere }

export const fullPhone =
  '手机存储空间不足，拍摄的内容还没有存入手机，关闭应用就会丢失。请清理手机空间后点“保存”，或直接点“上传”。'

/**
 * What a capture page holds: photos or a video, with one description for all, and one time, place and project for those
 * of a visit. It stands on the phone from the moment of capture, and is there again when the page was left unsaved.
 */
export function useCapture(kind: MediaKind, prepare: Prepare) {
  const userId = getStorage('user_id')
  const draft = draftPath(kind.type, userId)
  const { form, known, learn, take } = useKnownForm(blank)
  const captured = ref<{ record: MediaRecord; address: string }[]>([])
  const saved = new Set<string>()
  const raw = new Set<string>()
  /** The ids of those from an earlier visit whose time, place and project are no longer the page's. */
  const settled = reactive(new Set<string>())
  /** The ids of those that were captured since the phone has last told where it is. */
  const unplaced = new Set<string>()
  /** When the page took its time. */
  let visitBegan = 0
  let isChoosing = false
  const position = usePosition()
  const seen = useSeen()
  let writing: ReturnType<typeof setTimeout> | undefined

  void open()
  onShow(takeStock)
  watch(() => position.place, arrive, { flush: 'sync' })
  watch(form, () => (writing ??= setTimeout(write, 300)))
  // At once: the phone may end the app now, and the list below shows what has been saved.
  watch(seen, () => writing && write(), { flush: 'sync' })
  onLeft(() => !records().length && removeFiles([draft]))
  onUnmounted(() => captured.value.forEach(({ address }) => URL.revokeObjectURL(address)))

  async function open() {
    const left = await readFile<UnsavedPage>(draft)
    form.title ||= left?.form.title ?? ''
    if (!left?.records.length) return
    const files = await Promise.all(left.records.map(({ localPath }) => readFile(localPath)))
    const found = left.records.flatMap((record, index) => {
      const file = files[index]
      return file ? [{ record, file }] : []
    })
    for (const id of left.raw) raw.add(id)
    for (const { record, file } of found) show(record, file)
    Object.assign(form, left.form)
    Object.assign(known, left.known ?? left.form)
    for (const id of left.settled ?? []) settled.add(id)
    visitBegan = left.visitBegan ?? 0
    takeStock()
    arrive()
    showToast('已恢复上次未保存的内容')
    for (const { record, file } of found) if (raw.has(record.id)) await finish(record, file)
  }

  /** Runs when the page comes into sight. Until something is captured, that begins the visit. */
  function takeStock() {
    if (isChoosing && getStorage('IS_NEED_UPDATE')) take(projectOfUser())
    isChoosing = false
    if (!records().length) {
      visitBegan = now().getTime()
      learn({ collectTime: getNowDate(), ...projectOfUser() })
    } else if (!form.projectId) learn(projectOfUser())
  }

  function chooseProject() {
    isChoosing = true
    chooseDefaultProject()
  }

  /** The phone has told where it is. What has its place keeps it. */
  function arrive() {
    const hasPlaces = records().length && !unplaced.size && known.latitude
    if (position.place && !isVisitOver() && !hasPlaces) moveTo(position.place, learn)
  }

  function moveTo(place: Place, write: typeof learn) {
    if (records().length && kilometresBetween(known, place) > longestWay) settleEarlierVisit()
    unplaced.clear()
    write(place)
    void addressOf(place, mapService).then((address) => {
      if (address && form.latitude === place.latitude) write({ address })
    })
  }

  /** Takes the time and the position anew. */
  async function getLocation() {
    if (isVisitOver()) settleEarlierVisit()
    const place = await position.locate()
    if (place) moveTo(place, take)
    visitBegan = now().getTime()
    take({ collectTime: getNowDate() })
  }

  /** Adds what the camera gave. */
  async function add(file: Blob) {
    if (isVisitOver()) settleEarlierVisit()
    const record = newRecord(kind.type, '')
    raw.add(record.id)
    unplaced.add(record.id)
    show(record, file)
    void position.locate()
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
    void keep()
  }

  const isVisitOver = () => now().getTime() - visitBegan > longestVisit

  /** What an earlier visit left keeps its time, place and project, and the page is free for those of this one. */
  function settleEarlierVisit() {
    stamp()
    for (const { id } of records()) if (!unplaced.has(id)) settled.add(id)
    visitBegan = now().getTime()
    take({ ...nowhere, ...projectOfUser(), collectTime: getNowDate() })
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

  /** Writes files together with the draft that they belong to. A description can wait for its first photo. */
  async function keep(files: Record<string, Blob> = {}): Promise<boolean> {
    const left: UnsavedPage = {
      ...{ form, known, visitBegan },
      ...{ records: unsaved(), raw: [...raw], settled: [...settled] },
    }
    if (left.records.length || (!records().length && form.title))
      return keepSafely({ ...files, [draft]: JSON.parse(JSON.stringify(left)) })
    await removeFiles([draft])
    return keepSafely(files)
  }

  /** A correction reaches what has been saved already, too: it can be uploaded from its list. */
  function write() {
    clearTimeout(writing)
    writing = undefined
    void keep()
    if (saved.size && form.title) void saveMedia(stamped().filter(({ id }) => saved.has(id)))
  }

  function stamped(): MediaRecord[] {
    stamp()
    return records().map((record) => Object.assign(record, { title: form.title, userId }))
  }

  /** Enters everything in the media table, for the list below to show; false when the phone has no room for it. */
  async function savePic(): Promise<boolean> {
    // The phone may still be looking for the place of the last photo.
    if (unplaced.size) await position.here()
    const all = stamped()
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

  return { form, captured, records, earlier, add, remove, chooseProject, getLocation, savePic, closeDraft }
}

function projectOfUser() {
  const { id, name } = getDefaultProject()
  return { projectId: id, projectName: name }
}
