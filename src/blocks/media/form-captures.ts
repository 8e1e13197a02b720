import { reactive, shallowReactive, watch } from 'vue'
import { RequestFailure, showToast, type StoredFile } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
import { readFile, removeFiles } from '@/platform/file-store'
import { topPage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { keepSafely, smallPath, type Prepare } from './keeping'
import { deleteMedia, mediaWithIds, noteUpload, saveMedia } from './media-table'
import type { Circumstances, MediaRecord } from './records'

/**
 * The way of a photo or video from the camera into a form. Its place in the form waits for it, while it stands among
 * the user's own media: so it outlives a broken upload, a closed app and an empty battery. An upload belongs to no
 * page. It only makes the link known, and whichever record has the place takes it, now or when it is opened again.
 */

/** Where captures wait in a form. */
export interface Place {
  readonly waiting: MediaRecord[]
  add: (capture: MediaRecord) => void
  remove: (capture: MediaRecord) => void
}

export type Upload = (file: Blob, taken: Circumstances) => Promise<StoredFile>

const onTheirWay = shallowReactive(new Set<string>())
const links = shallowReactive(new Map<string, string>())
/** The captures for which the phone had no room. */
const unkept = new Set<string>()

export const uploadingText = '照片或视频正在上传，请稍候再提交'

export const isOnItsWay = ({ id }: MediaRecord) => onTheirWay.has(id)
export const linkOf = ({ id }: MediaRecord) => links.get(id)

/** Hears of every link that becomes known. */
export const onUploaded = (take: () => void) => watch(() => links.size, take, { flush: 'sync' })

/** Makes the links known that these captures have got before the app was started. */
export async function recallLinks(captures: MediaRecord[]): Promise<void> {
  if (!captures.length) return
  for (const { id, uploadPath } of await mediaWithIds(captures.map(({ id }) => id)))
    if (uploadPath) links.set(id, uploadPath)
}

/** Keeps what the camera gave at once, then the smaller files that are made of it, and uploads it. */
export function sendNew(
  capture: MediaRecord,
  taken: Blob,
  prepare: Prepare,
  upload: Upload,
  where: Promise<Partial<Circumstances> | undefined>,
): Promise<void> {
  return travel(capture, async () => {
    const enter = () => saveMedia([capture])
    const isRawKept = await keepSafely({ [capture.localPath]: taken }, enter)
    const files = await prepare(capture, taken)
    // The phone may take a while to tell. The form has this capture too, and its draft is to know the place.
    Object.assign(reactive(capture), await where)
    const isSmallKept = await keepSafely(files, enter)
    if (!isRawKept && !isSmallKept) unkept.add(capture.id)
    await send(capture, upload)
  })
}

export const sendAgain = (capture: MediaRecord, upload: Upload) =>
  travel(capture, () => send(capture, upload))

async function travel({ id }: MediaRecord, go: () => Promise<void>): Promise<void> {
  if (onTheirWay.has(id)) return
  onTheirWay.add(id)
  await go().finally(() => onTheirWay.delete(id))
}

/** Uploads a capture, as often as the user wants to try. */
async function send(capture: MediaRecord, upload: Upload): Promise<void> {
  const file = await readFile(capture.localPath)
  if (!file) return showToast('手机上找不到这个文件')
  try {
    const { link } = await upload(file, capture)
    links.set(capture.id, link)
    // It has not entered the library, where it can still be sent when its form never is.
    void noteUpload({ ...capture, uploadPath: link }).catch(console.error)
  } catch (error) {
    if (!(error instanceof RequestFailure)) throw error
    if (error.kind === 'expired') await loggedInAgain()
    if (capture.userId === getStorage('user_id') && (await triesAgain(capture))) await send(capture, upload)
  }
}

function triesAgain({ id, type }: MediaRecord): Promise<boolean> {
  const text = unkept.has(id)
    ? '手机存储空间不足，上传之前关闭应用将丢失这次拍摄的内容。'
    : `${type === '1' ? '照片' : '视频'}已保存在手机上，稍后可以在表单中重新上传，不用重新拍摄。`
  return askUser(text, { title: '上传失败', confirmText: '重新上传', cancelText: '稍后上传' })
}

/** Over the form stands the login page, which is left by a login only. */
async function loggedInAgain(): Promise<void> {
  if (!getStorage('access_token')) await new Promise((left) => watch(topPage, left, { once: true }))
}

/** The user has no use for a capture that waits. */
export function discard(capture: MediaRecord, place: Place): Promise<void> {
  place.remove(capture)
  return releaseCaptures([capture.id])
}

/** Takes captures off the phone, unless their user has put them into the platform's library meanwhile. */
export async function releaseCaptures(ids: string[], stays?: (link: string) => boolean): Promise<void> {
  if (!ids.length) return
  try {
    const released = (await mediaWithIds(ids)).filter(
      ({ isUpload, uploadPath }) => isUpload === '1' && !stays?.(uploadPath),
    )
    await deleteMedia(...released)
    await removeFiles(released.flatMap(({ localPath }) => [localPath, smallPath(localPath)]))
  } catch (error) {
    console.error(error)
  }
}
