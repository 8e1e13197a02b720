import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import {
  notNow,
  whatCanBeMissing,
  type CameraEntry,
  type Entry,
  type Signal,
} from '../src/platform/video-room/signalling'
import type { Cameras } from './cameras'
import { invalidEntry, NoAnswer } from './door'
import { MediaServerDown, PluginRefusal } from './media-server'
import { Refusal, refuse } from './refusal'
import type { Rooms } from './rooms'

/** The longest request holds a phone's descriptions of twenty connections, with some 10 KB each. */
const mostBytes = 256 * 1024
const longestDescription = 16 * 1024

type Fields = Record<string, unknown>

/** The requests of a phone. They are answered under any prefix, so a proxy needn't cut its own off. */
export function roomRequests(rooms: Rooms, cameras: Cameras): Hono {
  const app = new Hono({ getPath: ({ url }) => url.slice(url.lastIndexOf('/')) })
  // No cookie lets anybody in, so it doesn't matter which page asks.
  app.use(cors({ allowMethods: ['POST'], allowHeaders: ['Content-Type'], maxAge: 7200 }))
  app.use(bodyLimit({ maxSize: mostBytes, onError: () => refuse('请求内容过大') }))

  const on = (path: string, answer: (body: Fields) => unknown) =>
    app.post(path, async ({ req }) => {
      const body = fields(await req.json().catch(() => undefined))
      return Response.json({ code: 200, msg: '', data: (await answer(body)) ?? null })
    })
  on('/enter', (body) => rooms.enter(entryOf(body)))
  on('/watch', (body) => cameras.watch(cameraEntryOf(body)))
  // Whoever watches a camera stays with it as others do in a room.
  const placeOf = (stay: string) => (cameras.has(stay) ? cameras : rooms)
  on('/news', ({ stay, heard }) => placeOf(text(stay)).newsFor(text(stay), count(heard)))
  on('/signal', ({ stay, signals }) => placeOf(text(stay)).passOn(text(stay), list(signals).map(signalOf)))
  on('/leave', ({ stay }) => placeOf(text(stay)).leave(text(stay)))

  app.onError((error) => {
    if (error instanceof Refusal) return Response.json({ code: error.code, msg: error.message })
    if (error instanceof PluginRefusal) console.error(error.message)
    if (error instanceof PluginRefusal || error instanceof MediaServerDown)
      return Response.json({ code: notNow, msg: '连线失败' })
    console.error(error instanceof NoAnswer ? `The platform doesn’t answer ${error.message}` : error)
    // After anything but a refusal the phone tries again.
    return new Response(null, { status: 503 })
  })
  return app
}

const entryOf = ({ appId, roomId, userId, ...asking }: Fields): Entry => ({
  appId: text(appId),
  roomId: text(roomId),
  userId: text(userId),
  ...questionOf(asking),
})

const cameraEntryOf = ({ from, ...asking }: Fields): CameraEntry => ({
  from: Number(from) || 0,
  ...questionOf(asking),
})

/** What the platform is asked once more, and for whom. */
function questionOf({ token, asked }: Fields) {
  const { path, data } = fields(asked)
  const values = Object.values(fields(data))
  if (values.length > 10 || values.some((value) => value instanceof Object)) refuse(invalidEntry)
  return { token: text(token, 8192), asked: { path: text(path), data: fields(data) } }
}

/** What phones say of their links, and nothing else: it goes on to other phones and to the media server. */
function signalOf(value: unknown): { guest: string; signal: Signal } {
  const { guest, signal } = fields(value)
  const { description, candidate, isCut, large, missing } = fields(signal)
  return {
    guest: text(guest),
    signal: {
      description: description ? descriptionOf(fields(description)) : undefined,
      candidate: candidate ? candidateOf(fields(candidate)) : undefined,
      isCut: isCut === true || undefined,
      large: typeof large === 'boolean' ? large : undefined,
      missing: missing ? whatCanBeMissing.filter((each) => list(missing).includes(each)) : undefined,
    },
  }
}

const descriptionOf = ({ type, sdp }: Fields): RTCSessionDescriptionInit => ({
  type: type === 'offer' || type === 'answer' ? type : refuse(invalidEntry),
  sdp: text(sdp, longestDescription),
})

const candidateOf = ({ candidate, sdpMid, sdpMLineIndex }: Fields): RTCIceCandidateInit => ({
  candidate: text(candidate, 512),
  sdpMid: text(sdpMid),
  sdpMLineIndex: count(sdpMLineIndex),
})

const list = (value: unknown) => (Array.isArray(value) ? (value as unknown[]) : refuse(invalidEntry))

const fields = (value: unknown) =>
  value && typeof value === 'object' ? (value as Fields) : refuse(invalidEntry)

const count = (value: unknown) => (Number.isSafeInteger(value) ? (value as number) : refuse(invalidEntry))

/** A platform may give its ids as numbers. */
function text(value: unknown, longest = 128): string {
  if (typeof value === 'number') return String(value)
  return typeof value === 'string' && value.length <= longest ? value : refuse(invalidEntry)
}
