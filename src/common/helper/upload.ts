import { baseIp } from '@/common/settings'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { stayDuring } from '@/platform/pages'
import { withScreenOn } from '@/platform/screen'
import { fail, parseAnswer, sendFile, serverTrouble, statusText, type Sending } from './http'
import { authorisedHeaders, endSession, ownToken } from './request'

/** A file that the platform has stored; forms keep its link. */
export interface StoredFile {
  link: string
}

/** Stores a video, or a photo that needs no position, while its user waits. */
export async function uploadFile(file: Blob): Promise<StoredFile> {
  const text = '附件上传中...'
  showLoading(text)
  try {
    return await stayDuring(() => uploadBeside(file, { onProgress: showProgress(text) }))
  } finally {
    hideLoading()
  }
}

/** The same while its user goes on. */
export function uploadBeside(file: Blob, sending: Sending): Promise<StoredFile> {
  const texts = { transportText: `${serverTrouble}。`, refusalText: `${serverTrouble}！` }
  return upload('put-file', file, {}, { ...texts, ...sending })
}

/** Tells on the mask with this text how far something is. */
export const showProgress = (text: string) => (done: number) =>
  showLoading(`${text} ${Math.floor(done * 100)}%`)

/** Stores the photo of an identity card. */
export function uploadCardAndIdFile(file: Blob): Promise<StoredFile> {
  return upload('put-card-file-no', file, {})
}

/** Stores a photo with the time and place where it was taken. */
export function uploadImgFile(
  file: Blob,
  collectTime: string,
  latitude: number | string,
  longitude: number | string,
  projectName: string,
  projectId: string,
  onProgress?: Sending['onProgress'],
): Promise<StoredFile> {
  const fields = { collectTime, latitude, longitude, projectName, projectId }
  return upload('put-img-file', file, fields, { onProgress })
}

/** Stores a photo of an unannounced inspection. */
export function uploadFlightImgFile(
  file: Blob,
  collectTime: string,
  latitude: number | string,
  longitude: number | string,
  timeType: string,
  projectName: string,
): Promise<StoredFile> {
  return upload('put-flight-img-file', file, { collectTime, latitude, longitude, timeType, projectName })
}

/** Stores a video of an acceptance. */
export function putVideoOnPhone(
  file: Blob,
  collectTime: string,
  type: number | string,
  projectName: string,
  projectId: string,
  sending?: Sending,
): Promise<StoredFile> {
  return upload('put-videoOnPhone-file', file, { collectTime, type, projectName, projectId }, sending)
}

type Fields = Record<string, number | string>
type Texts = Sending & { refusalText?: string }

async function upload(endpoint: string, file: Blob, fields: Fields, texts?: Texts): Promise<StoredFile> {
  const stored = await uploadTo<StoredFile>(`blade-resource/oss/endpoint/${endpoint}`, file, fields, texts)
  // Without a link nobody finds the file again, however well the answer says that it went.
  const hasLink = typeof stored.link === 'string' && stored.link.trim()
  return hasLink ? stored : fail('status', texts?.refusalText ?? serverTrouble)
}

/** Sends a file to a path, which stores it or tells what it finds in it. */
export async function uploadTo<T>(
  path: string,
  file: Blob,
  fields: Fields = {},
  { refusalText = serverTrouble, ...sending }: Texts = {},
): Promise<T> {
  const form = new FormData()
  form.append('file', file, file instanceof File ? file.name : `file.${file.type.split(/[/;]/)[1] ?? 'bin'}`)
  for (const [name, value] of Object.entries({ uid: '', token: '', ...fields }))
    form.append(name, String(value))
  const token = ownToken()
  const { status, text } = await withScreenOn(() =>
    sendFile(baseIp + path, authorisedHeaders(token), form, sending),
  )
  if (status !== 200) return fail('status', statusText(status))
  const reply = parseAnswer<{ success: boolean; code: number; msg: string; data: T }>(text)
  if (Number(reply?.code) === 401) return endSession(token, 'POST')
  if (!reply?.success || !reply.data) return fail('refused', reply?.msg || refusalText)
  return reply.data
}
