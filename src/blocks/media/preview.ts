import { readFile } from '@/platform/file-store'
import { previewImages } from '@/platform/image-preview'
import type { MediaRecord } from './records'

/** Shows a captured photo in full; from the library when it is no longer on the phone. */
export async function previewPhoto({ localPath, uploadPath }: MediaRecord): Promise<void> {
  const photo = await readFile(localPath)
  const address = photo ? URL.createObjectURL(photo) : uploadPath
  previewImages([address], 0, () => URL.revokeObjectURL(address))
}
