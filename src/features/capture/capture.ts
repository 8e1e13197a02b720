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
import { newRecord, type Circumstances, type MediaRecord } from '@/blocks/media/records'
import { getDefaultProject } from '@/blocks/pickers/default-project'
import { usePosition } from '@/blocks/position'
import { isElsewhere, kilometresBetween } from '@/blocks/position/distance'
import { onLeft, useDraft } from '@/blocks/records'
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

interface CaptureForm extends Circumstances {
  title: string
  address: string
}

/** The draft of a capture page. */
interface UnsavedPage extends Unsaved {
  form: CaptureForm
  settled?: string[]
  visitBegan?: number
}

/** After so long, in milliseconds, or so far away, in kilometres, the user of an open page is on another site. */
const longestVisit = 60 * 60_000
const longestWay = 2

const nowhere = { latitude: '', longitude: '', address: '' }

export const fullPhone =
  '手机存储空间不足，拍摄的内容还没有存入手机，关闭应用就会丢失。请清理手机空间后点“保存”，或直接点“上传”。'

/**
 * What a capture page holds: photos or a video, with one description for all, and one time, place and project for those
 * of a visit. It stands on the phone from the moment of capture, and is there again when the page was left unsaved.
 */
export function useCapture(kind: MediaKind, prepare: Prepare) {
  const userId = getStorage('user_id')
  const draft = draftPath(kind.type, userId)
  // It has no draft of its own, but is kept together with what was captured.
  const { record: form, preset } = useDraft<CaptureForm>('', {
    ...{ title: '', projectId: '', projectName: '', collectTime: '' },
    ...nowhere,
  })
  const captured = ref<{ record: MediaRecord; address: string }[]>([])
  const saved = new Set<string>()
  /** The ids of those from an earlier visit whose time, place and project are no longer the page's. */
  const settled = reactive(new Set<string>())
  /** The ids of those for whose place the phone is still being asked, whatever the page has given them. */
  const sought = new Set<string>()
  let visitBegan = 0
  const position = usePosition()
  /** Settles when the phone has told where the last capture was made, or that it doesn't know. */
  let placing: Promise<void> | undefined

  const opened = open().catch(console.error)
  onShow(takeStock)
  watch(() => position.place, arrive, { flush: 'sync' })
  watch(form, () => keepUnsaved())
  // At once: the list below shows what has been saved.
  watch(useSeen(), (isSeen) => isSeen || correctSaved(), { flush: 'sync' })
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
      return file ? [{ record, file }] : []
    })
    for (const { record, file } of found) show(record, file)
    for (const id of left.settled ?? []) settled.add(id)
    visitBegan = left.visitBegan ?? 0
    learn(left.form)
    takeStock()
    arrive()
    showToast('已恢复上次未保存的内容')
    void finishAll(found)
  }

  /** The phone may have ended the app before the smaller files were made. */
  async function finishAll(left: { record: MediaRecord; file: Blob }[]) {
    for (const { record, file } of left) if (await isUnfinished(record)) await makeSmaller(record, file)
  }

  /** Runs when the page comes into sight. Until something is captured, that begins the visit. */
  function takeStock() {
    if (!records().length) {
      if (position.mayHaveMoved()) learn(nowhere)
      beginVisit(learn)
    } else if (!form.projectId) learn(projectOfUser())
  }

  /** Its user has been to choose another one. */
  function takeProject() {
    if (getDefaultProject().id) take(projectOfUser())
  }

  function beginVisit(write: typeof learn) {
    visitBegan = now().getTime()
    write({ collectTime: getNowDate(), ...projectOfUser() })
  }

  /** The phone has told where it is. What was captured and has its place keeps that. */
  function arrive() {
    const isAwaited = !records().length || ofVisit().some(isUnplaced)
    if (position.place && isAwaited && !isVisitOver()) moveTo(position.place, learn)
  }

  function moveTo(place: Place, write: typeof learn) {
    if (kilometresBetween(form, place) > longestWay) leaveSite()
    const isNews = kilometresBetween(form, place) !== 0
    write(isElsewhere(form, place) ? { ...place, address: '' } : place)
    stamp()
    if (isNews) void writeAddress(place, write)
  }

  async function writeAddress(place: Place, write: typeof learn) {
    const address = await addressOf(place, mapService)
    if (address && place === position.place) write({ address })
  }

  /** Takes the time and the position anew. */
  async function getLocation() {
    if (isVisitOver()) endVisit(records())
    visitBegan = now().getTime()
    take({ collectTime: getNowDate() })
    const place = await position.locate()
    if (place) moveTo(place, take)
  }

  /** Adds what the camera gave. */
  async function add(file: Blob) {
    if (isVisitOver()) endVisit(records())
    else if (position.mayHaveMoved()) leaveSite()
    const record = newRecord(kind.type, '')
    const before = records()
    show(record, file)
    sought.add(record.id)
    // Where the phone doesn't tell, the place that the page shows counts.
    placing = position.here((place) => placeSaved(record, place)).then(stamp)
    void position.locate().then(() => sought.delete(record.id))
    await keep(asTaken(record, file))
    await drop(before.filter(({ id }) => !records().some((one) => one.id === id)))
    await makeSmaller(record, file)
  }

  /** The phone has found the place of something that has been saved without. */
  function placeSaved(record: MediaRecord, { latitude, longitude }: Place) {
    if (!saved.has(record.id) || !isUnplaced(record)) return
    Object.assign(record, { latitude: String(latitude), longitude: String(longitude) })
    void notePlace(record).catch(console.error)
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
    if (isVisitOver() && !records().length) void getLocation()
    await keepUnsaved()
    await drop([record])
  }

  /** Its user has no use for these any more, also where a failed upload has saved them. */
  const drop = (gone: MediaRecord[]) => gone.length && removeMedia(...gone).catch(console.error)

  const isVisitOver = () => now().getTime() - visitBegan > longestVisit

  /** What has no place yet belongs to the next site. */
  function leaveSite() {
    const placed = ofVisit().filter((record) => !isUnplaced(record))
    if (placed.length) endVisit(placed)
  }

  /** What an earlier visit left keeps its time, place and project, and the page is free for those of the next. */
  function endVisit(left: MediaRecord[]) {
    stamp()
    for (const { id } of left) settled.add(id)
    take(nowhere)
    beginVisit(take)
  }

  /** Gives what belongs to the page's visit the time, place and project that the page shows. */
  function stamp() {
    const { projectId, projectName, collectTime } = form
    const place = { latitude: String(form.latitude), longitude: String(form.longitude) }
    for (const record of ofVisit()) Object.assign(record, { projectId, projectName, collectTime, ...place })
  }

  const records = () => captured.value.map(({ record }) => record)
  const earlier = () => records().filter(({ id }) => settled.has(id))
  const ofVisit = () => records().filter(({ id }) => !settled.has(id))
  const unsaved = () => records().filter(({ id }) => !saved.has(id))

  const keepUnsaved = () => (saved.size && !unsaved().length ? removeFiles([draft]) : keep())

  /** Writes files together with the draft that they belong to. A description can wait there for its first photo. */
  async function keep(files: Record<string, unknown> = {}): Promise<boolean> {
    // What an earlier visit has left is part of it.
    await opened
    const left: UnsavedPage = { form, records: unsaved(), settled: [...settled], visitBegan }
    return keepSafely({ ...files, [draft]: JSON.parse(JSON.stringify(left)) })
  }

  const isUnplaced = ({ id, latitude }: MediaRecord) => !latitude || sought.has(id)

  /** Everything on the page, as the media table is to have it. */
  function completed(): MediaRecord[] {
    stamp()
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

  return { form, captured, records, earlier, add, remove, takeProject, getLocation, savePic, closeDraft }
}

function projectOfUser() {
  const { id, name } = getDefaultProject()
  return { projectId: id, projectName: name }
}
