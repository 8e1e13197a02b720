import type { MediaServer } from '../../../room-server/media-server'
import { roomRequests } from '../../../room-server/requests'
import { Rooms } from '../../../room-server/rooms'
import type { Platform } from '../../machinery/platform'

/** The room server, at the stand-in's own address. */
export default function videoRooms(platform: Platform): void {
  const server = roomRequests(platform.state(rooms))
  for (const path of ['enter', 'news', 'signal', 'leave']) {
    platform.onOpen('POST', `videoroom/${path}`, ({ body }) =>
      server.request(path, { method: 'POST', body: JSON.stringify(body) }),
    )
  }
}

/** Those that live pictures run through: none, unless whoever starts the platform adds some. */
export const mediaServers = (): MediaServer[] => []

export const rooms = (platform: Platform) =>
  new Rooms((path, init) => platform.answerWithin(path, init), platform.state(mediaServers))
