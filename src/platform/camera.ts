/** The phone's own camera and album. Each answers with one file, or with none when the user went back. */

export const takePhoto = () => choose('image/*', true)
export const recordVideo = () => choose('video/*', true)

/** These let the user choose between the camera and the album. */
export const choosePhoto = () => choose('image/*', false)
export const chooseVideo = () => choose('video/*', false)

function choose(accept: string, fromCamera: boolean): Promise<File | undefined> {
  return new Promise((resolve) => {
    const field = document.createElement('input')
    field.type = 'file'
    field.accept = accept
    if (fromCamera) field.capture = 'environment'
    field.hidden = true
    const finish = () => {
      resolve(field.files?.[0])
      field.remove()
    }
    field.addEventListener('change', finish)
    field.addEventListener('cancel', finish)
    document.body.append(field)
    field.click()
  })
}
