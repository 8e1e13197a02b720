/** The phone's own camera and album. Each answers with what was chosen, or with nothing when the user went back. */

/** Takes one photo with the camera. */
export const takePhoto = () => choose('image/*', { capture: true }).then(([photo]) => photo)

/** Records one video with the camera at the back. */
export const recordVideo = () => choose('video/*', { capture: true }).then(([video]) => video)

/** Lets the user choose between the camera and the album. */
export const choosePhotos = () => choose('image/*', { multiple: true })
export const chooseVideo = () => choose('video/*', {}).then(([video]) => video)

function choose(
  accept: string,
  { capture, multiple = false }: { capture?: boolean; multiple?: boolean },
): Promise<File[]> {
  return new Promise((resolve) => {
    const field = document.createElement('input')
    field.type = 'file'
    field.accept = accept
    field.multiple = multiple
    if (capture) field.capture = 'environment'
    field.hidden = true
    const finish = () => {
      resolve([...(field.files ?? [])])
      field.remove()
    }
    field.addEventListener('change', finish)
    field.addEventListener('cancel', finish)
    document.body.append(field)
    field.click()
  })
}
