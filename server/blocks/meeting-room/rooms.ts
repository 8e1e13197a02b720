import { Cameras } from '../../../room-server/cameras'
import type { AskPlatform } from '../../../room-server/door'
import type { MediaServer } from '../../../room-server/media-server'
import { roomRequests } from '../../../room-server/requests'
import { Rooms } from '../../../room-server/rooms'
import type { Platform } from '../../machinery/platform'

/** The room server, at the stand-in's own address. */
export default function videoRooms(platform: Platform): void {
  const cameras = new Cameras(askWithin(platform), platform.state(mediaServers))
  const server = roomRequests(platform.state(rooms), cameras)
  for (const path of ['enter', 'watch', 'news', 'signal', 'leave']) {
    platform.onOpen('POST', `videoroom/${path}`, ({ body }) =>
      server.request(path, { method: 'POST', body: JSON.stringify(body) }),
    )
  }
}

/** Those that live pictures run through: none, unless whoever starts the platform adds some. */
export const mediaServers = (): MediaServer[] => []

export const rooms = (platform: Platform) => new Rooms(askWithin(platform), platform.state(mediaServers))

const askWithin =
  (platform: Platform): AskPlatform =>
  (path, init) =>
    platform.answerWithin(path, init)
