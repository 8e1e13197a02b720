import { request, RequestFailure, showProgress, showToast, uploadFile, uploadImgFile } from '@/common/helper'
import { showLoading } from '@/platform/dialogs'
import { tellLink } from './form-captures'
import { finishedFile } from './keeping'
import { mediaWithIds, noteUpload } from './media-table'
import type { MediaRecord } from './records'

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
  const { projectId, title, latitude, longitude, collectTime, type, timeType, projectName } = record
  const entry = { projectId, title, latitude, longitude, path, collectTime, type, timeType, projectName }
  await request('scene/media/save', entry, 'POST')
  Object.assign(record, { isUpload: '2', uploadPath: path })
  await noteUpload(record).catch(console.error)
}
