import { markOf } from '@/common/capture-marks'
import { fail, request, requestPage, showProgress, uploadFile, uploadImgFile } from '@/common/helper'
import { lookedUp, passOverUntold } from '@/common/lost-answer'
import { showLoading } from '@/platform/dialogs'
import { isOnItsWay, tellLink } from './form-captures'
import { finishedFile, keepForLibrary } from './keeping'
import { mediaWithIds, noteEntry } from './media-table'
import type { MediaRecord, ServerMedia } from './records'

/** The links with which no entry in the library has gone out yet; of those from before this start nobody knows it. */
const newLinks = new Set<string>()

/**
 * Stores the file of a captured photo or video on the platform, unless it is there, and tells its link. The mask with
 * this text tells how far it is.
 */
export async function uploadPic(record: MediaRecord, text: string): Promise<string> {
  await takeNews(record)
  const { type, collectTime, latitude, longitude, projectName, projectId, uploadPath } = record
  if (uploadPath) return uploadPath
  if (isOnItsWay(markOf(record))) return fail('refused', '正在随表单上传，请稍候再试')
  const file = await finishedFile(record)
  if (!file) return fail('refused', '手机上找不到这个文件')
  const circumstances = [collectTime, latitude, longitude, projectName, projectId] as const
  const { link } = await (type === '1'
    ? uploadImgFile(file, ...circumstances, showProgress(text))
    : uploadFile(file))
  // The mask of a video's upload ends with it.
  showLoading(text)
  newLinks.add(link)
  Object.assign(record, { uploadPath: link, ...(type === '1' && { toldProject: projectId }) })
  tellLink(record, link)
  return link
}

/** Since this record was read the phone may have found its place, and a form may have uploaded it. */
async function takeNews(record: MediaRecord): Promise<void> {
  const [{ latitude, longitude, uploadPath } = record] = await mediaWithIds([record.id]).catch(() => [])
  Object.assign(record, { latitude, longitude, uploadPath: record.uploadPath || uploadPath })
}

/** Enters an uploaded photo or video in the platform's media library. */
export async function uploadMedia(record: MediaRecord, path: string): Promise<void> {
  const { projectId, title, collectTime, type, timeType, projectName } = record

  async function isEntered() {
    const search = { current: 1, size: 100, type, projectId, title }
    const { records } = await requestPage<ServerMedia>('scene/media/page', search)
    return records.some((one) => one.path === path)
  }

  async function enter() {
    await takeNews(record)
    const { latitude, longitude } = record
    const entry = { projectId, title, latitude, longitude, path, collectTime, type, timeType, projectName }
    return request('scene/media/save', entry, 'POST')
  }

  await keepForLibrary(record).catch(console.error)
  // An earlier entry may have got no answer.
  if (newLinks.delete(path) || !(await isEntered().catch(passOverUntold))) await lookedUp(isEntered)(enter)
  await noteEntry(Object.assign(record, { isUpload: '2', uploadPath: path })).catch(console.error)
}
