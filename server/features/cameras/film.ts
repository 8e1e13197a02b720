import { readFileSync } from 'node:fs'
import type { Platform } from '../../machinery/platform'

const path = 'camera-film.mp4'
/** In seconds. */
const longest = 600

/** Where anybody sees what a camera shows for so long: four seconds of film, again and again. */
export const filmAt = (origin: string, seconds = longest) => `${origin}/api/${path}?seconds=${seconds}`

export default function cameraFilm(platform: Platform): void {
  platform.onOpen('GET', path, ({ fields, headers }) => {
    const seconds = Math.min(Number(fields.seconds), longest)
    const film = Buffer.concat([start, ...Array.from({ length: seconds }, (_, second) => fragment(second))])
    // Only a film that can be had in pieces goes on where it was.
    const from = Number(/bytes=(\d+)/.exec(headers.get('range') ?? '')?.[1] ?? 0)
    return new Response(film.subarray(from), {
      status: 206,
      headers: {
        'content-type': 'video/mp4',
        'content-range': `bytes ${from}-${film.length - 1}/${film.length}`,
      },
    })
  })
}

/** An MP4 whose fragments last a second each, which is ten units of its time. */
const film = readFileSync(new URL('samples/site.mp4', import.meta.url))
const unitsPerSecond = 10
const start = film.subarray(0, film.indexOf('moof') - 4)
const heads = boxes('moof')
const pictures = boxes('mdat')

/** What is seen in this second, with its time moved on to it. */
function fragment(second: number): Buffer {
  const place = second % heads.length
  const whole = Buffer.concat([heads[place], pictures[place]])
  whole.writeBigUInt64BE(BigInt(second * unitsPerSecond), whole.indexOf('tfdt') + 8)
  return whole
}

/** Each box of an MP4 begins with its length and its kind. */
function boxes(kind: string): Buffer[] {
  const found: Buffer[] = []
  for (let start = 0; start < film.length; start += film.readUInt32BE(start)) {
    const box = film.subarray(start, start + film.readUInt32BE(start))
    if (box.toString('latin1', 4, 8) === kind) found.push(box)
  }
  return found
}
