import { showToast, uploadTo } from '@/common/helper'
import { choosePhoto } from '@/platform/camera'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { shrinkPhoto } from '@/platform/photos'

/** What is printed on an ID card; what could not be made out is empty. */
export interface IdCard {
  name: string
  card: string
}

interface Reading {
  /** "ok" when the card was read. */
  result?: string
  name?: string | null
  id_card?: string | null
}

const reader = 'blade-desk/process/specialreport/tool/ocr-idcard'

/** Small enough for a weak signal, large enough for the print on a card. */
export const shrinkCardPhoto = (photo: Blob) => shrinkPhoto(photo, 1600)

/** Has the platform read the photo of an ID card, which is kept nowhere. Nothing comes of one that it can't read. */
export async function readIdCard(): Promise<IdCard | undefined> {
  const photo = await choosePhoto()
  if (!photo) return undefined
  showLoading('身份证识别中...')
  const reading = await uploadTo<Reading>(reader, await shrinkCardPhoto(photo)).finally(hideLoading)
  if (reading.result === 'ok') return { name: reading.name ?? '', card: reading.id_card ?? '' }
  showToast('身份证识别失败')
  return undefined
}
