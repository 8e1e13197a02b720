import { hideLoading, showLoading, toastText } from '@/platform/dialogs'
import { hasFile, isWithoutRoom, keepFiles, letStand, readFile, removeFiles } from '@/platform/file-store'
import { stayDuring } from '@/platform/pages'
import { keepStorage } from '@/platform/permissions'
import { shrinkPhoto } from '@/platform/photos'
import { compressVideo } from '@/platform/video'
import { deleteMedia, saveMedia, uploadedMedia } from './media-table'
import { newRecord, pathOf, type MediaRecord, type MediaType } from './records'

/** The files of what was captured. They stand on the phone before anything else is done with them. */

/** What a capture page holds and nobody has saved yet. */
export interface Unsaved {
  records: MediaRecord[]
}

export const draftPath = (type: MediaType, userId: string) => `draft/${type}/${userId}`

export const smallPath = (path: string) => `${path}/small`
/** Something stands there as long as the file is as the camera made it. */
const rawPath = (path: string) => `${path}/raw`

/** What the camera gave, as it stands on the phone until smaller files have been made of it. */
export const asTaken = ({ localPath }: MediaRecord, taken: Blob) => ({
  [localPath]: taken,
  [rawPath(localPath)]: true,
})

const recordPath = (path: string) => `${path}/record`

/**
 * What is captured for a form has its record beside its file, too: a window that an update has left behind may not be able
 * to open the table. As long as it stands there, the capture goes with its form.
 */
export const besideFile = (record: MediaRecord) => ({ [recordPath(record.localPath)]: { ...record } })
export const goesWithForm = ({ localPath }: MediaRecord) => hasFile(recordPath(localPath))

/** From now on a capture waits for the platform's library, whatever becomes of its form. */
export const keepForLibrary = ({ localPath }: MediaRecord) => removeFiles([recordPath(localPath)])

/** Gives the file of a capture its place in the table back; undefined when there is no such file. */
export async function restoreRecord(id: string): Promise<MediaRecord | undefined> {
  const localPath = pathOf(id)
  const file = await readFile(localPath)
  if (!file) return undefined
  const record = (await readFile<MediaRecord>(recordPath(localPath))) ?? {
    // Nobody knows any more when and where it was.
    ...newRecord(file.type.startsWith('video') ? '2' : '1', '', { collectTime: '' }),
    id,
    localPath,
  }
  await saveMedia([record])
  return record
}

export const isUnfinished = ({ localPath }: MediaRecord) => hasFile(rawPath(localPath))

/** Makes the files that are kept of what the camera gave, each under its path. */
export type Prepare = (record: MediaRecord, taken: Blob) => Promise<Record<string, Blob>>

/** A photo as it is sent, and as small as lists show it. */
export const filesOfPhoto: Prepare = async ({ localPath }, photo) => {
  const sent = await shrinkPhoto(photo, 1920)
  return { [localPath]: sent, [smallPath(localPath)]: await shrinkPhoto(sent, 200) }
}

/** Makes a recorded video smaller under a mask that tells how far it is. Where the phone can't, it stays as it is. */
export function filesOfVideo(bitRate: number, text: string): Prepare {
  return async ({ localPath }, recording) => {
    showLoading(text)
    try {
      const onProgress = (done: number) => showLoading(`${text} ${Math.round(done * 100)}%`)
      const smaller = await stayDuring(() => compressVideo(recording, { bitRate, size: 1024, onProgress }))
      if (!smaller) toastText('视频无法压缩，将使用原视频')
      return { [localPath]: smaller ?? recording }
    } finally {
      hideLoading()
    }
  }
}

/** A video as forms send it. */
export const filesOfFormVideo = (text: string) => filesOfVideo(778240, text)

const usually: Record<MediaType, Prepare> = {
  1: filesOfPhoto,
  2: filesOfFormVideo('视频压缩中...'),
}

/**
 * The file as it is sent. It is made smaller first where that has not been done, as the phone may have ended the app
 * before. Undefined when it is no longer on the phone.
 */
export async function finishedFile(
  record: MediaRecord,
  prepare = usually[record.type],
): Promise<Blob | undefined> {
  const file = await readFile(record.localPath)
  return file && (await isUnfinished(record)) ? finish(record, file, prepare) : file
}

/** Makes smaller what the camera gave. On a full phone it may have to stand there as it is. */
export async function finish(
  record: MediaRecord,
  taken: Blob,
  prepare = usually[record.type],
): Promise<Blob | undefined> {
  const { localPath } = record
  const files = await prepare(record, taken)
  // Its user may have deleted it meanwhile.
  if (!(await hasFile(localPath))) return undefined
  const standsAsTaken = !isWithoutRoom(localPath)
  if (await keepSafely(files)) void removeFiles([rawPath(localPath)]).catch(console.error)
  else if (standsAsTaken) letStand(Object.keys(files))
  return files[localPath]
}

/**
 * Writes files to the phone, with what has to stand there together with them. On a full phone those that nobody needs
 * any more make room. False when that was not enough: the files can then be read until the app is closed.
 */
export async function keepSafely(files: Record<string, unknown>, beside = async () => {}): Promise<boolean> {
  void keepStorage()
  const write = () => keepFiles(files).then(beside)
  try {
    await write().catch(() => removeUnusedFiles().then(write))
    return true
  } catch (error) {
    console.error(error)
    return false
  }
}

/** Only what the platform has too is given up, and its small picture stays. What waits for the library may go up again. */
async function removeUnusedFiles(): Promise<void> {
  const unused: string[] = []
  for (const one of await uploadedMedia())
    if (one.isUpload === '2' || (await goesWithForm(one))) unused.push(one.localPath)
  await removeFiles(unused)
}

/** Takes photos and videos off the phone: first the files, which nobody would find any more without their records. */
export async function removeMedia(...records: MediaRecord[]): Promise<void> {
  await removeFiles(
    records.flatMap(({ localPath: path }) => [path, smallPath(path), rawPath(path), recordPath(path)]),
  )
  await deleteMedia(...records)
}
