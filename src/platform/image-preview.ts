import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'

/** Shows pictures over the whole screen, from this one on. */
export function previewImages(images: string[], startPosition = 0, onClose?: () => void): void {
  showImagePreview({ images, startPosition, onClose, closeable: true, closeOnPopstate: false })
}
