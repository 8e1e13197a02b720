import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'
import { holdTaps } from './dialogs'

/** Shows pictures over the whole screen, from this one on. */
export function previewImages(images: string[], startPosition = 0, closed?: () => void): void {
  const onClose = () => {
    holdTaps()
    closed?.()
  }
  holdTaps()
  showImagePreview({ images, startPosition, onClose, closeable: true, closeOnPopstate: false })
}
