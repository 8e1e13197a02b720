import {
  request,
  RequestFailure,
  requestPage,
  showProgress,
  showToast,
  uploadFile,
  uploadImgFile,
} from '@/common/helper'
import { isLost, lookedUp, passOverUntold } from '@/common/lost-answer'
import { showLoading } from '@/platform/dialogs'
import { tellLink } from './form-captures'
import { finishedFile } from './keeping'
import { mediaWithIds, noteUpload } from './media-table'
import type { MediaRecord, ServerMedia } from './records'

/**
 * Stores the file of a captured photo or video on the platform, unless it is there, and tells its link. The mask with
 * this text tells how far it is.
 */
export async function uploadPic(record: MediaRecord, text: string): Promise<string> {
  if (record.uploadPath) return record.uploadPath
  await takePlace(record)
  const { type, collectTime, latitude, longitude, projectName, projectId } = record
  const file = await finishedFile(record)
  if (!file) {
    showToast('手机上找不到这个文件')
    throw new RequestFailure('refused')
  }
  const circumstances = [collectTime, latitude, longitude, projectName, projectId] as const
  const { link } = await (type === '1'
    ? uploadImgFile(file, ...circumstances, showProgress(text))
    : uploadFile(file))
  // The mask of a video's upload ends with it.
  showLoading(text)
  tellLink(record, link)
  return link
}

/** The phone may have found it since this record was read. */
async function takePlace(record: MediaRecord): Promise<void> {
  const [{ latitude, longitude } = record] = await mediaWithIds([record.id]).catch(() => [])
  Object.assign(record, { latitude, longitude })
}

/** Enters an uploaded photo or video in the platform's media library. */
export async function uploadMedia(record: MediaRecord, path: string): Promise<void> {
  const { projectId, title, collectTime, type, timeType, projectName } = record
  const note = (news: Partial<MediaRecord>) => noteUpload(Object.assign(record, news)).catch(console.error)

  async function isEntered() {
    const search = { current: 1, size: 100, type, projectId, title }
    const { records } = await requestPage<ServerMedia>('scene/media/page', search)
    return records.some((one) => one.path === path)
  }

  async function enter() {
    await takePlace(record)
    const { latitude, longitude } = record
    const entry = { projectId, title, latitude, longitude, path, collectTime, type, timeType, projectName }
    return request('scene/media/save', entry, 'POST')
  }

  // Whose link is known may have been entered before, without an answer.
  const { uploadPath } = record
  if (uploadPath !== path || !(await isEntered().catch(passOverUntold))) {
    await note({ uploadPath: path })
    try {
      await lookedUp(isEntered)(enter)
    } catch (failure) {
      if (!isLost(failure)) await note({ uploadPath })
      throw failure
    }
  }
  await note({ isUpload: '2' })
}
