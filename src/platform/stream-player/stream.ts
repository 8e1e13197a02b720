import { CameraPicture, type Camera } from './camera'
import { isPaused, watchPictures } from './watching'

/** With this code the server says that a recording has ended. */
const endOfRecording = 410

/** Where a picture comes from: a web address is played as it is. */
export type Source = string | Camera

interface Playing {
  /** The second at which a recording begins. */
  from?: number
  /** Hears every second for how many of them the picture has stood still. */
  onLook: (stillFor: number) => void
  onEnd: () => void
  /** Hears the reason where the server gives one. */
  onFailed: (reason?: string) => void
}

/** Plays a picture until the function is called that it gives back, which tells the second that was reached. */
export function playStream(video: HTMLVideoElement, source: Source, playing: Playing): () => number {
  const close = (typeof source === 'string' ? playAddress : playCamera)(video, source as never, playing)
  const looking = watchForStall(video, playing.onLook)
  return () => {
    clearInterval(looking)
    return close()
  }
}

function playCamera(video: HTMLVideoElement, camera: Camera, { from = 0, onEnd, onFailed }: Playing) {
  const picture = new CameraPicture(video, camera, from, ({ code, message }) =>
    code === endOfRecording ? onEnd() : onFailed(message),
  )
  return () => picture.close()
}

function playAddress(video: HTMLVideoElement, url: string, { from = 0, onEnd, onFailed }: Playing) {
  video.onended = onEnd
  video.onerror = () => onFailed()
  video.src = url
  if (from) video.currentTime = from
  void start(video)
  return () => {
    const reached = video.currentTime
    video.onended = video.onerror = null
    video.removeAttribute('src')
    video.load()
    return reached
  }
}

/** Where a browser lets no sound start by itself, the picture starts without it. */
async function start(video: HTMLVideoElement): Promise<void> {
  try {
    await video.play()
  } catch (error) {
    if (video.muted || (error as DOMException).name !== 'NotAllowedError') return
    video.muted = true
    await start(video)
  }
}

function watchForStall(video: HTMLVideoElement, onLook: Playing['onLook']) {
  const isMoving = watchPictures(video)
  let stillFor = 0
  return setInterval(() => {
    stillFor = isMoving() || isPaused(video) ? 0 : stillFor + 1
    onLook(stillFor)
  }, 1000)
}
