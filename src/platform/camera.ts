/** The phone's own camera and album. Each answers with one file, or with none when the user went back. */

export const takePhoto = () => choose('image/*', true)
export const recordVideo = () => choose('video/*', true)

/** These let the user choose between the camera and the album. */
export const choosePhoto = () => choose('image/*', false)
export const chooseVideo = () => choose('video/*', false)

export const choosePdf = () => choose('application/pdf,.pdf', false)

/** Any number of photos from the album. */
export const choosePhotos = () => chooseFiles('image/*', false, true)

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
