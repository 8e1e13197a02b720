import { shallowReactive, watch } from 'vue'
import { RequestFailure, showToast, type Sending, type StoredFile } from '@/common/helper'
import { editMarked, idOf, isSettled, markOf, marksIn, settle } from '@/common/capture-marks'
import { same } from '@/common/util'
import type { Here } from '@/blocks/position'
import { askUser } from '@/platform/dialogs'
import { isWithoutRoom } from '@/platform/file-store'
import { topPage } from '@/platform/pages'
import type { Place } from '@/platform/location'
import { getStorage } from '@/platform/storage'
import {
  asTaken,
  besideFile,
  finish,
  finishedFile,
  goesWithForm,
  keepSafely,
  removeMedia,
  restoreRecord,
  type Prepare,
} from './keeping'
import { mediaWithIds, noteLink, notePlace, saveMedia, waitingMedia } from './media-table'
import type { Circumstances, MediaRecord } from './records'

/**
 * The way of a photo or video from the camera into a form. Its mark stands in the field, while it stands itself among
 * the user's own media: so it outlives a broken upload, a closed app and an empty battery. An upload belongs to no
 * page. It only makes the link known, and whichever record has the mark takes the link, now or when it is opened again.
 */
export type Upload = (file: Blob, taken: Taken) => Promise<StoredFile>

type Coordinates = 'latitude' | 'longitude'

/** What an upload can tell of a capture. Only one that tells the place has to wait for it. */
export interface Taken extends Omit<Circumstances, Coordinates> {
  place: () => Promise<Pick<Circumstances, Coordinates>>
  /** For one that takes long: its field tells how far it is, and who deletes the capture ends it. */
  sending: Sending
}

/** The captures that forms hold, by their marks. */
const captures = shallowReactive(new Map<string, MediaRecord>())
/** How much of them has gone up, from 0 to 1; undefined while the phone still works on them. */
const onTheirWay = shallowReactive(new Map<string, number | undefined>())
/** By their marks; the empty text stands for a capture that is nowhere any more. */
const links = shallowReactive(new Map<string, string>())
/** Settle when a capture has its place, or has waited long enough for it. */
const placing = new WeakMap<MediaRecord, Promise<void>>()

export const captureOf = (mark: string) => captures.get(mark)
export const isOnItsWay = (mark: string) => onTheirWay.has(mark)
export const shareOf = (mark: string) => onTheirWay.get(mark)

export const uploadingText = '照片或视频正在上传，请稍候再提交'

/** A form isn't sent without what its user has captured for it. */
export function whyWaiting(value: unknown): string | undefined {
  const waiting = typeof value === 'string' ? marksIn(value) : []
  if (waiting.some(isOnItsWay)) return uploadingText
  return waiting.length ? '有照片或视频尚未上传，请重新上传或删除后再提交' : undefined
}

/** Hears of every link that becomes known. */
export const onUploaded = (take: () => void) => watch(() => links.size, take, { flush: 'sync' })

/** Puts the links that have come into the places of their marks. */
export const takeLinks = (record: object) => editMarked(record, (text) => withLinks(text.split(',')))

/** A newer record may have brought the same photo. */
const withLinks = (all: string[]) =>
  all
    .map((link) => links.get(link) ?? link)
    .filter((link, place) => link && (link === all[place] || !all.includes(link)))
    .join(',')

/** Makes known what the phone has of these captures: their links, or that they are nowhere any more. */
export async function recall(marks: string[]): Promise<void> {
  if (!marks.length) return
  for (const capture of await mediaWithIds(marks.map(idOf))) {
    // One that this start of the app has taken may still hear of its place.
    if (!captures.has(markOf(capture))) captures.set(markOf(capture), capture)
    if (capture.uploadPath) links.set(markOf(capture), capture.uploadPath)
    // An earlier version has left no record beside the file.
    else if (!(await goesWithForm(capture))) void keepSafely(besideFile(capture))
  }
  for (const mark of marks.filter((one) => !links.has(one))) {
    const capture = captures.get(mark) ?? (await restoreRecord(idOf(mark)))
    if (capture) captures.set(mark, capture)
    else links.set(mark, '')
  }
}

/** The platform has the file: nobody uploads it again, and a form that waits for it takes the link. */
export function tellLink(capture: MediaRecord, link: string): void {
  const mark = markOf(capture)
  if (captures.has(mark)) links.set(mark, link)
  void noteLink(capture, link).catch(console.error)
}

let hasDiscarded = false

/** The user has no use for the photos and videos whose links and marks stand in this text. */
export function discard(text: string): void {
  settle(text)
  hasDiscarded = true
}

/** Its user has deleted a capture from the phone: a form that waits for it goes without. */
export function withdraw(capture: MediaRecord): void {
  links.set(markOf(capture), '')
  discard(markOf(capture))
}

/**
 * Takes captures off the phone that have gone with their form, or that their user has deleted there. Those stay that
 * wait for the library or that a form still holds: `held` gives the text of all drafts.
 */
export async function releaseCaptures(held: () => Promise<string>): Promise<void> {
  hasDiscarded = false
  try {
    const released: MediaRecord[] = []
    for (const one of await waitingMedia())
      if ((isSettled(markOf(one)) || isSettled(one.uploadPath)) && (await goesWithForm(one)))
        released.push(one)
    if (!released.length) return
    const text = await held()
    const isHeld = (one: MediaRecord) =>
      text.includes(markOf(one)) || (!!one.uploadPath && text.includes(one.uploadPath))
    await removeMedia(...released.filter((one) => !isHeld(one)))
  } catch (error) {
    console.error(error)
  }
}

/** What has been deleted leaves the phone when the draft has been written that lacks it. */
export const releaseDiscarded = (held: () => Promise<string>) => hasDiscarded && void releaseCaptures(held)

/**
 * Keeps what the camera gave at once, then the smaller files that are made of it, and uploads it. The phone may find the
 * place later than that: then it joins what stands on the phone.
 */
export function sendNew(
  capture: MediaRecord,
  taken: Blob,
  here: Here,
  upload: Upload,
  prepare?: Prepare,
): Promise<void> {
  return travel(capture, async () => {
    const placed = here((place) => join(capture, place))
    placing.set(capture, placed)
    const enter = () => saveMedia([capture])
    const isEntered = await keepSafely({ ...asTaken(capture, taken), ...besideFile(capture) }, enter)
    const file = await finish(capture, taken, prepare)
    if (!file) return
    if (!isEntered) await keepSafely({}, enter)
    await send(capture, file, upload)
  })
}

export const sendAgain = (capture: MediaRecord, upload: Upload, prepare?: Prepare) =>
  travel(capture, async () => {
    const file = await finishedFile(capture, prepare)
    if (file) await send(capture, file, upload)
    else showToast('手机上找不到这个文件')
  })

function join(capture: MediaRecord, { latitude, longitude }: Place): void {
  if (capture.latitude === latitude && capture.longitude === longitude) return
  Object.assign(capture, { latitude, longitude })
  void notePlace(capture).catch(() => keepSafely(besideFile(capture)))
}

async function travel(capture: MediaRecord, go: () => Promise<void>): Promise<void> {
  const mark = markOf(capture)
  if (onTheirWay.has(mark)) return
  captures.set(mark, capture)
  onTheirWay.set(mark, undefined)
  await go().finally(() => onTheirWay.delete(mark))
}

/** Uploads a capture, as often as the user wants to try. */
async function send(capture: MediaRecord, file: Blob, upload: Upload): Promise<void> {
  const mark = markOf(capture)
  // Its user has deleted it, or the phone has another user by now.
  const isUnwanted = () => isSettled(mark) || !same(capture.userId, getStorage('user_id'))
  const onProgress = (share: number) => onTheirWay.set(mark, share)
  onProgress(0)
  try {
    const place = () => Promise.resolve(placing.get(capture)).then(() => capture)
    const { link } = await upload(file, { ...capture, place, sending: { onProgress, isUnwanted } })
    tellLink(capture, link)
  } catch (error) {
    if (!(error instanceof RequestFailure)) throw error
    await loggedInAgain()
    if (!isUnwanted() && (await triesAgain(capture))) await send(capture, file, upload)
  }
}

/** The questions that stand at the moment, by their texts: each is about all that has failed meanwhile. */
const questions = new Map<string, Promise<boolean>>()

async function triesAgain({ localPath }: MediaRecord): Promise<boolean> {
  const isKept = !isWithoutRoom(localPath)
  if (isKept && !navigator.onLine) {
    showToast('当前没有网络信号，已保存在手机上')
    return false
  }
  const text = isKept
    ? '拍摄的内容已保存在手机上，稍后可以重新上传，不用重新拍摄。'
    : '手机存储空间不足，上传之前关闭应用将丢失这次拍摄的内容。'
  const texts = { title: '上传失败', confirmText: '重新上传', cancelText: '稍后上传', lasting: true }
  const question = questions.get(text) ?? askUser(text, texts).finally(() => questions.delete(text))
  questions.set(text, question)
  return question
}

/** After a logout, or when the session has ended, the login page stands there, which is left by a login only. */
async function loggedInAgain(): Promise<void> {
  if (topPage.value?.route === 'pages/login/login')
    await new Promise((left) => watch(topPage, left, { once: true }))
}
