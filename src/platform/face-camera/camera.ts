import { onScopeDispose, ref, shallowRef, watch, type Ref, type ShallowRef } from 'vue'
import { onHide, topPage } from '@/platform/pages'

/** 0 is the camera at the back of the phone, 1 the one at its front. */
export type CameraId = 0 | 1

export interface FaceCamera {
  readonly id: Ref<CameraId>
  /** What the camera sees while it is open. */
  readonly stream: ShallowRef<MediaStream | undefined>
  /** Why it did not open the last time. */
  readonly trouble: Ref<string>
  /** Opens this camera, or the one that was used last; false when it stays closed. */
  open: (id?: CameraId) => Promise<boolean>
  /** A JPEG of this quality, from 1 to 100, as Base64 text; nothing when no picture came. */
  takePicture: (quality: number) => string | undefined
  release: () => void
}

const troubles: Record<string, string> = {
  NotAllowedError: '没有摄像头权限，请在手机设置中允许使用摄像头',
  NotFoundError: '没有找到摄像头',
}

/** A page's camera for faces. It is given back when the page is left or covered, and when the app is hidden. */
export function useFaceCamera(): FaceCamera {
  const id = ref<CameraId>(1)
  const stream = shallowRef<MediaStream>()
  const trouble = ref('')
  const film = Object.assign(document.createElement('video'), { muted: true, playsInline: true })
  /** The opening that counts: one that a release or another opening has overtaken gives its camera back. */
  let wanted: object | undefined

  watch(topPage, release)
  onHide(release)
  onScopeDispose(release)

  async function open(next = id.value): Promise<boolean> {
    if (stream.value?.active && next === id.value) return true
    // Many phones open only one camera at a time.
    release()
    const opening = (wanted = {})
    id.value = next
    trouble.value = ''
    try {
      const video = { facingMode: next ? 'user' : 'environment', width: 640, height: 480 }
      const opened = await navigator.mediaDevices.getUserMedia({ video })
      if (opening !== wanted) stop(opened)
      else {
        film.srcObject = stream.value = opened
        await film.play()
      }
    } catch (error) {
      if (opening !== wanted) return false
      release()
      trouble.value = troubles[(error as Error).name] ?? '无法打开摄像头，请关闭其他使用摄像头的应用'
    }
    return opening === wanted
  }

  function takePicture(quality: number): string | undefined {
    if (!stream.value?.active || !film.videoWidth) return undefined
    const canvas = document.createElement('canvas')
    canvas.width = film.videoWidth
    canvas.height = film.videoHeight
    canvas.getContext('2d')?.drawImage(film, 0, 0)
    return canvas.toDataURL('image/jpeg', quality / 100).split(',')[1]
  }

  function release() {
    wanted = undefined
    if (stream.value) stop(stream.value)
    stream.value = undefined
    film.srcObject = null
  }

  return { id, stream, trouble, open, takePicture, release }
}

function stop(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}
