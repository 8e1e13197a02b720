import { toastText } from './dialogs'

/** The phone's own camera and album. Each answers with one file, or with none when the user went back. */

export const takePhoto = () => choose('image/*', true)
export const recordVideo = () => choose('video/*', true)

/** These let the user choose between the camera and the album. */
export const choosePhoto = () => chooseOrTake('image/*', '请选择照片')
export const chooseVideo = () => chooseOrTake('video/*', '请选择视频')

export const choosePdf = () => choose('application/pdf,.pdf', false)

/** One photo from the album, and any number of them. */
export const photoFromAlbum = () => choose('image/*', false)
export const choosePhotos = () => chooseFiles('image/*', false, true)

/**
 * Android leads who may choose only photos, or only videos, to an album without a camera. A type that no file has makes
 * it offer both, and everything else too.
 */
async function chooseOrTake(kind: 'image/*' | 'video/*', refusal: string): Promise<File | undefined> {
  const file = await choose(`${kind},android/allowCamera`, false)
  if (!file?.type || file.type.startsWith(kind.slice(0, -1))) return file
  toastText(refusal)
  return undefined
}

async function choose(accept: string, fromCamera: boolean): Promise<File | undefined> {
  return (await chooseFiles(accept, fromCamera, false))[0]
}

let open: HTMLInputElement | undefined

/** Whether the user is taking or choosing something, and will come back with it. */
export const isCameraOpen = () => !!open

function chooseFiles(accept: string, fromCamera: boolean, multiple: boolean): Promise<File[]> {
  return new Promise((resolve) => {
    const field = (open = document.createElement('input'))
    field.type = 'file'
    field.accept = accept
    if (fromCamera) field.capture = 'environment'
    field.multiple = multiple
    field.hidden = true
    const finish = () => {
      open = undefined
      resolve([...(field.files ?? [])])
      field.remove()
    }
    field.addEventListener('change', finish)
    field.addEventListener('cancel', finish)
    document.body.append(field)
    field.click()
  })
}
