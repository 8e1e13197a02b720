/** A smaller JPEG of a photo, its longer side at most so many pixels; the photo itself where it can't be read. */
export async function shrinkPhoto(photo: Blob, longSide: number, quality = 0.8): Promise<Blob> {
  try {
    const image = await createImageBitmap(photo)
    const scale = Math.min(1, longSide / Math.max(image.width, image.height))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(image.width * scale)
    canvas.height = Math.round(image.height * scale)
    canvas.getContext('2d')!.drawImage(image, 0, 0, canvas.width, canvas.height)
    image.close()
    const smaller = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality))
    return smaller && smaller.size < photo.size ? smaller : photo
  } catch {
    return photo
  }
}
