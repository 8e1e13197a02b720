import { request, RequestFailure, showToast, uploadFile, uploadImgFile } from '@/common/helper'
import { readFile } from '@/platform/file-store'
import { tellLink } from './form-captures'
import { noteUpload } from './media-table'
import type { MediaRecord } from './records'

/** Stores the file of a captured photo or video on the platform, unless it is there, and tells its link. */
export async function uploadPic(record: MediaRecord): Promise<string> {
  if (record.uploadPath) return record.uploadPath
  const { localPath, type, collectTime, latitude, longitude, projectName, projectId } = record
  const file = await readFile(localPath)
  if (!file) {
    showToast('手机上找不到这个文件')
    throw new RequestFailure('refused')
  }
  const { link } = await (type === '1'
    ? uploadImgFile(file, collectTime, latitude, longitude, projectName, projectId)
    : uploadFile(file))
  tellLink(record, link)
  return link
}

/** Enters an uploaded photo or video in the platform's media library. */
export async function uploadMedia(record: MediaRecord, path: string): Promise<void> {
  const { projectId, title, latitude, longitude, collectTime, type, timeType, projectName } = record
  const entry = { projectId, title, latitude, longitude, path, collectTime, type, timeType, projectName }
  await request('scene/media/save', entry, 'POST')
  Object.assign(record, { isUpload: '2', uploadPath: path })
  await noteUpload(record).catch(console.error)
}
