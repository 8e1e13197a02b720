import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'

/** Files as the phone's camera would make them, to hand over with `app.capture`. */
interface TestFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** A photo of 400 by 300 points in a colour of its own. */
export function photo(number = 1): TestFile {
  const [width, height] = [400, 300]
  const head = Buffer.alloc(54)
  head.write('BM')
  head.writeUInt32LE(54, 10)
  head.writeUInt32LE(40, 14)
  head.writeInt32LE(width, 18)
  head.writeInt32LE(height, 22)
  head.writeUInt16LE(1, 26)
  head.writeUInt16LE(24, 28)
  const colour = Buffer.from([(number * 90) % 256, (number * 50) % 256, (number * 140) % 256])
  const points = Buffer.alloc(width * height * 3, colour)
  return { name: `photo${number}.bmp`, mimeType: 'image/bmp', buffer: Buffer.concat([head, points]) }
}

/** A video of three seconds. */
export function video(): TestFile {
  const buffer = readFileSync(new URL('../server/blocks/media/samples/site.mp4', import.meta.url))
  return { name: 'video.mp4', mimeType: 'video/mp4', buffer }
}

/** Whether a player has loaded the first picture of its video. */
export const hasPicture = (player: HTMLVideoElement) => player.readyState >= player.HAVE_CURRENT_DATA

/** A short video as it comes from a camera, much larger than it has to be. */
export async function largeVideo(page: Page): Promise<TestFile> {
  const text = await page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    ;[canvas.width, canvas.height] = [1280, 720]
    const picture = canvas.getContext('2d')!
    const recorder = new MediaRecorder(canvas.captureStream(30), { videoBitsPerSecond: 20_000_000 })
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => parts.push(data)
    recorder.start(100)
    while (parts.reduce((size, part) => size + part.size, 0) < 500_000) {
      for (let spot = 0; spot < 300; spot++) {
        picture.fillStyle = `hsl(${Math.random() * 360} 80% 50%)`
        picture.fillRect(Math.random() * 1280, Math.random() * 720, 60, 60)
      }
      await new Promise((next) => setTimeout(next, 33))
    }
    recorder.stop()
    await new Promise((stopped) => (recorder.onstop = stopped))
    const bytes = new Uint8Array(await new Blob(parts).arrayBuffer())
    return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
  })
  return { name: 'video.webm', mimeType: 'video/webm', buffer: Buffer.from(text, 'base64') }
}
