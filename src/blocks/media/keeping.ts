import { hideLoading, showLoading, toastText } from '@/platform/dialogs'
import { filePaths, keepFiles, readFile, removeFiles } from '@/platform/file-store'
import { stayDuring } from '@/platform/pages'
import { keepStorage } from '@/platform/permissions'
import { shrinkPhoto } from '@/platform/photos'
import { compressVideo } from '@/platform/video'
import { allMedia } from './media-table'
import type { MediaRecord, MediaType } from './records'

/** The files of what was captured. They stand on the phone before anything else is done with them. */

/** What a capture page holds and nobody has saved yet. */
export interface Unsaved {
  records: MediaRecord[]
}

export const draftPath = (type: MediaType, userId: string) => `draft/${type}/${userId}`

export const smallPath = (path: string) => `${path}/small`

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

/** What waits for its upload stays; of the rest, which the platform has too, the small pictures do. */
async function removeUnusedFiles(): Promise<void> {
  const paths = await filePaths()
  const drafts = paths.filter((path) => path.startsWith('draft/')).map((path) => readFile<Unsaved>(path))
  const held = (await Promise.all(drafts)).flatMap((draft) => draft?.records ?? [])
  const needed = new Set(
    [...(await allMedia()), ...held].flatMap(({ localPath, uploadPath }) =>
      uploadPath ? [smallPath(localPath)] : [localPath, smallPath(localPath)],
    ),
  )
  await removeFiles(paths.filter((path) => path.startsWith('media/') && !needed.has(path)))
}
