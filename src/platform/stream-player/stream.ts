import Hls from 'hls.js/light'

/** A picture that has stood still for so many seconds counts as broken. */
const patience = 15

interface Playing {
  /** The second to begin at; without it, a live stream begins at the present and a recording at its start. */
  from?: number
  /** Hears that the stream has failed or stalls, but not why: the reason would name an address with its password. */
  onBroken: () => void
}

/** Plays an HLS stream in a video element until the function that it gives back is called. */
export function playStream(video: HTMLVideoElement, url: string, { from, onBroken }: Playing): () => void {
  // The phone's own HLS is for those without Media Source: it stalls on streams that the library plays.
  const hls = Hls.isSupported()
    ? new Hls({ startPosition: from ?? -1, backBufferLength: 30, liveDurationInfinity: true })
    : undefined
  if (hls) {
    hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onBroken())
    hls.loadSource(url)
    hls.attachMedia(video)
  } else {
    video.src = url
    if (from) video.currentTime = from
  }
  video.addEventListener('error', onBroken)
  void start(video)
  const watch = watchForStall(video, onBroken)

  return () => {
    clearInterval(watch)
    video.removeEventListener('error', onBroken)
    hls?.destroy()
    video.removeAttribute('src')
    video.load()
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

function watchForStall(video: HTMLVideoElement, onStall: () => void) {
  let lastTime = video.currentTime
  let stillFor = 0
  return setInterval(() => {
    const rests = video.paused && video.readyState > video.HAVE_NOTHING
    stillFor = rests || video.currentTime !== lastTime ? 0 : stillFor + 1
    lastTime = video.currentTime
    if (stillFor === patience) onStall()
  }, 1000)
}
