import { readFileSync } from 'node:fs'
import type { Platform } from '../../machinery/platform'

/**
 * A stream gateway without cameras: four seconds of film, served again and again as HLS. Like a real one it plays
 * only what the platform has handed out.
 */
export default function gateway(platform: Platform): void {
  const streams = platform.state(openStreams)
  const playing = new Map<string, Stream>()
  platform.onOpen('POST', 'stream-gateway/open', ({ fields }) => {
    const stream = streams.get(fields.src)
    if (!stream) return new Response(null, { status: 403 })
    const id = crypto.randomUUID()
    playing.set(id, stream)
    return new Response(`index.m3u8?stream=${id}`)
  })

  const serve = (name: string, answer: (stream: Stream, query: string, number: number) => BodyInit) =>
    platform.onOpen('GET', `stream-gateway/${name}`, ({ fields }) => {
      const stream = playing.get(fields.stream)
      if (!stream) return new Response(null, { status: 403 })
      const body = answer(stream, `stream=${fields.stream}`, Number(fields.number))
      const type = typeof body === 'string' ? 'application/vnd.apple.mpegurl' : 'video/mp4'
      return new Response(body, { headers: { 'content-type': type, 'cache-control': 'no-store' } })
    })

  serve('index.m3u8', playlist)
  serve('start.mp4', () => Buffer.concat([...boxes('ftyp'), ...boxes('moov')]))
  serve('second.m4s', (_stream, _query, number) => second(number))
}

/** A live stream since a moment, or a recording of so many seconds. */
type Stream = { since: number } | { seconds: number }

const openStreams = () => new Map<string, Stream>()

/** The address of a new stream, with a password that holds for this one alone. */
export function openStream(platform: Platform, deviceId: string, stream: Stream): string {
  const address = `rtsp://viewer:${crypto.randomUUID()}@cameras.example.com/${deviceId}`
  platform.state(openStreams).set(address, stream)
  return address
}

function playlist(stream: Stream, query: string): string {
  const live = 'since' in stream
  const first = live ? Math.floor((Date.now() - stream.since) / 1000) : 0
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:7',
    '#EXT-X-TARGETDURATION:1',
    `#EXT-X-MEDIA-SEQUENCE:${first}`,
    `#EXT-X-MAP:URI="start.mp4?${query}"`,
    ...Array.from(
      { length: live ? 6 : stream.seconds },
      (_, place) => `#EXTINF:1,\nsecond.m4s?${query}&number=${first + place}`,
    ),
    live ? '' : '#EXT-X-ENDLIST',
  ].join('\n')
}

/** A fragmented MP4 whose fragments last a second each, which is ten units of its time. */
const film = readFileSync(new URL('samples/site.mp4', import.meta.url))
const unitsPerSecond = 10

/** One fragment of the film, with its decode time moved on to this second of the stream. */
function second(number: number) {
  const heads = boxes('moof')
  const place = number % heads.length
  const fragment = Buffer.concat([heads[place], boxes('mdat')[place]])
  fragment.writeBigUInt64BE(BigInt(number * unitsPerSecond), fragment.indexOf('tfdt') + 8)
  return fragment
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
