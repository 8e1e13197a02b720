import { createHmac, randomBytes } from 'node:crypto'
import type { Platform } from '../platform'

/** The live video rooms of meetings. */
export default function videoRooms(platform: Platform): void {
  platform.state(rooms)
}

/** The rooms of a platform. The answer to somebody who enters a meeting holds `appId` and a signature. */
export function rooms(): Rooms {
  return new Rooms()
}

class Rooms {
  readonly appId = '1400026088'
  private readonly key = randomBytes(32)

  /** Proves that this user, known by the login name, may enter this room. */
  signatureFor(roomNum: string, userName: string): string {
    const entry = JSON.stringify([this.appId, roomNum, userName])
    return createHmac('sha256', this.key).update(entry).digest('base64url')
  }
}
