import { watch } from 'vue'
import { RequestFailure, type StoredFile } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { keepSafely, type Prepare } from './keeping'
import { noteUpload, saveMedia } from './media-table'
import type { Circumstances, MediaRecord } from './records'

/**
 * What is captured for a form stands among the user's own media, so that it outlives a broken upload, a closed app and
 * an empty battery, also between its upload and the sending of the form.
 */
export interface FormCapture {
  record: MediaRecord
  /** As it is sent. */
  file: Blob
  /** False when the phone had no room for it. */
  isKept: boolean
}

/** Keeps what the camera gave at once, and then the smaller files that are made of it. */
export async function keepForForm(record: MediaRecord, taken: Blob, prepare: Prepare): Promise<FormCapture> {
  const enter = () => saveMedia([record])
  const isRawKept = await keepSafely({ [record.localPath]: taken }, enter)
  const files = await prepare(record, taken)
  const isSmallKept = await keepSafely(files, isRawKept ? undefined : enter)
  return { record, file: files[record.localPath], isKept: isRawKept || isSmallKept }
}

/**
 * Uploads a capture, as often as the user wants to try, and tells the form its link. `later` tells how it still gets
 * into this form when the user stops trying.
 */
export async function sendToForm(
  capture: FormCapture,
  upload: (file: Blob, taken: Circumstances) => Promise<StoredFile>,
  deliver: (link: string) => void,
  later: string,
): Promise<void> {
  const { record, file, isKept } = capture
  try {
    const { link } = await upload(file, record)
    deliver(link)
    // It has not entered the library, where it can still be sent when its form never is.
    if (isKept) await noteUpload({ ...record, uploadPath: link }).catch(console.error)
  } catch (error) {
    if (!(error instanceof RequestFailure)) throw error
    if (error.kind === 'expired') await loggedInAgain()
    if (record.userId !== getStorage('user_id')) return
    const again = await askUser(isKept ? later : '手机存储空间不足，放弃后将丢失这次拍摄的内容。', {
      title: '上传失败',
      confirmText: '重新上传',
      cancelText: isKept ? '稍后上传' : '放弃',
    })
    if (again) await sendToForm(capture, upload, deliver, later)
  }
}

/** Over the form stands the login page, which is left by a login only. */
async function loggedInAgain(): Promise<void> {
  if (!getStorage('access_token')) await new Promise((left) => watch(topPage, left, { once: true }))
}
