import { createHmac, randomBytes, randomUUID } from 'node:crypto'
import type { Entry, News, Signal } from '../../../src/platform/video-room/signalling'
import { refuse, Refusal, type Platform } from '../../machinery/platform'

/** The live video rooms: they let in who holds a signature, and pass on what the phones tell each other. */
export default function videoRooms(platform: Platform): void {
  const all = platform.state(rooms)
  platform.onOpen('POST', 'videoroom/enter', ({ body }) => all.enter(body as Entry))
  platform.onOpen('POST', 'videoroom/news', ({ body }) => {
    const { stay, heard } = body as { stay: string; heard: number }
    return all.newsFor(stay, heard)
  })
  platform.onOpen('POST', 'videoroom/signal', ({ body }) => {
    const { stay, guest, signal } = body as { stay: string; guest: string; signal: Signal }
    all.passOn(stay, guest, signal)
  })
  platform.onOpen('POST', 'videoroom/leave', ({ body }) => all.leave((body as { stay: string }).stay))
}

/** The rooms of a platform. Whoever enters a meeting is answered with `appId` and a signature. */
export function rooms(): Rooms {
  return new Rooms()
}

const mostGuests = 6
/** How long a question for news waits for some, and after what silence a guest has gone, in ms. */
const patience = 2_000
const silence = 8_000

interface Guest {
  /** Known to the other guests, unlike the id of the stay. */
  id: string
  roomId: string
  userId: string
  news: News[]
  /** Ends the waiting for news. */
  wake?: () => void
  silence: NodeJS.Timeout
}

class Rooms {
  readonly appId = '1400026088'
  private readonly key = randomBytes(32)
  private readonly stays = new Map<string, Guest>()
  /** What somebody is told whose stay was ended by others. */
  private readonly sentOut = new Map<string, string>()

  /** Proves that the user with this login name may enter this room. */
  signatureFor(roomNum: string, userName: string): string {
    const entry = JSON.stringify([this.appId, roomNum, userName])
    return createHmac('sha256', this.key).update(entry).digest('base64url')
  }

  /** The id of the new stay. Nobody is in a room twice: the newer stay replaces the older one. */
  enter({ appId, appKey, roomId, userId }: Entry): string {
    if (appId !== this.appId || appKey !== this.signatureFor(roomId, userId)) {
      refuse('会议凭证无效，请返回后重新进入会议')
    }
    for (const [stay, guest] of this.stays) {
      if (guest.roomId === roomId && guest.userId === userId) {
        this.sendOut(stay, '您已在其他设备上进入此会议')
      }
    }
    const others = this.guestsOf(roomId)
    if (others.length >= mostGuests) refuse(`会议室已满，最多${mostGuests}人同时视频`)
    const stay = randomUUID()
    const timer = setTimeout(() => this.leave(stay), silence)
    const guest: Guest = { id: randomUUID(), roomId, userId, news: [], silence: timer }
    this.stays.set(stay, guest)
    for (const other of others) {
      tell(other, { type: 'enter', guest: guest.id, userId, calls: true })
      tell(guest, { type: 'enter', guest: other.id, userId: other.userId, calls: false })
    }
    return stay
  }

  async newsFor(stay: string, heard: number): Promise<News[]> {
    const guest = this.guest(stay)
    if (guest.news.length <= heard) {
      await new Promise<void>((resolve) => {
        guest.wake = resolve
        setTimeout(resolve, patience)
      })
    }
    return this.guest(stay).news.slice(heard)
  }

  passOn(stay: string, to: string, signal: Signal): void {
    const { id, roomId } = this.guest(stay)
    const other = this.guestsOf(roomId).find((guest) => guest.id === to)
    if (other) tell(other, { type: 'signal', guest: id, signal })
  }

  leave(stay: string): void {
    const guest = this.stays.get(stay)
    if (!guest) return
    clearTimeout(guest.silence)
    this.stays.delete(stay)
    guest.wake?.()
    for (const other of this.guestsOf(guest.roomId)) tell(other, { type: 'exit', guest: guest.id })
  }

  /** Sends everybody home. */
  close(roomId: string): void {
    for (const [stay, guest] of this.stays) {
      if (guest.roomId === roomId) this.sendOut(stay, '会议已经结束')
    }
  }

  private sendOut(stay: string, reason: string): void {
    this.sentOut.set(stay, reason)
    this.leave(stay)
  }

  /** The guest of a stay, who has just given a sign of life. */
  private guest(stay: string): Guest {
    const guest = this.stays.get(stay)
    if (!guest) {
      const reason = this.sentOut.get(stay)
      throw reason ? new Refusal(reason) : new Refusal('', 404)
    }
    guest.silence.refresh()
    return guest
  }

  private guestsOf(roomId: string): Guest[] {
    return [...this.stays.values()].filter((guest) => guest.roomId === roomId)
  }
}

function tell(guest: Guest, news: News): void {
  guest.news.push(news)
  guest.wake?.()
}
