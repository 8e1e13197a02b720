import type { Conversion } from 'mediabunny'

interface Compression {
  /** Bits per second of the picture. */
  bitRate: number
  /** The longer side of the picture in pixels, at most. */
  size: number
  /** Hears how far it is, from 0 to 1. */
  onProgress?: (done: number) => void
}

/** An encoder that has done nothing for so long is given up, in milliseconds. */
const patience = 30_000

/**
 * Makes a recorded video smaller, with the encoders that the phone has. Where they can't do it, or where something of
 * the recording would be lost, the answer is undefined.
 */
export async function compressVideo(
  recording: Blob,
  { bitRate, size, onProgress }: Compression,
): Promise<Blob | undefined> {
  try {
    const { BlobSource, BufferTarget, Conversion, Input, MP4, Mp4OutputFormat, Output, QTFF, Quality, WEBM } =
      await import('mediabunny')
    const target = new BufferTarget()
    const conversion = await Conversion.init({
      input: new Input({ source: new BlobSource(recording), formats: [MP4, QTFF, WEBM] }),
      output: new Output({ format: new Mp4OutputFormat(), target }),
      video: async (track) => {
        const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()]
        const longSide = Math.min(size, Math.max(width, height))
        return {
          ...(width > height ? { width: longSide } : { height: longSide }),
          quality: new Quality({ bitrate: bitRate }),
        }
      },
      showWarnings: false,
    })
    const { discardedTracks, utilizedTracks } = conversion
    const isWhole = discardedTracks.every(({ track }) =>
      utilizedTracks.some(({ type }) => type === track.type),
    )
    if (!conversion.isValid || !isWhole) return undefined
    await execute(conversion, onProgress)
    const smaller = new Blob([target.buffer!], { type: 'video/mp4' })
    return smaller.size < recording.size ? smaller : recording
  } catch (error) {
    console.warn('video not compressed', error)
    return undefined
  }
}

async function execute(conversion: Conversion, onProgress: Compression['onProgress']): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    await new Promise((resolve, reject) => {
      const wait = () => {
        clearTimeout(timer)
        timer = setTimeout(() => reject(new Error('the encoder does not answer')), patience)
      }
      conversion.onProgress = (done) => {
        if (conversion.state === 'canceled') return
        wait()
        onProgress?.(done)
      }
      wait()
      conversion.execute().then(resolve, reject)
    })
  } finally {
    clearTimeout(timer)
    // It may never end, and nobody waits for it.
    conversion.cancel().catch(() => undefined)
  }
}
