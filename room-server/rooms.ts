import { randomUUID } from 'node:crypto'
import type { Entry, News, Signal } from '../src/platform/video-room/signalling'
import { checkEntry, type AskPlatform } from './door'
import type { MediaServer } from './media-server'
import { Refusal, refuse } from './refusal'

const mostGuests = 6
/** How long a question for news waits for some, and after what silence a guest has gone, in ms. */
const patience = 2_000
const silence = 8_000
/** Five others need some 200 news to get connected. */
const mostNews = 500
/** For so long a phone without a signal can still learn why it was sent out, in ms. */
const memory = 600_000

const elsewhere = '您已在其他设备上进入此会议'

interface Guest {
  /** Known to the other guests, unlike the id of the stay. */
  id: string
  roomId: string
  userId: string
  arrival: number
  /** How many news the guest has confirmed, and those that came since. */
  heard: number
  news: News[]
  /** Ends the waiting for news. */
  wake?: () => void
  silence: NodeJS.Timeout
}

/**
 * The live video rooms: they pass on what the phones tell each other, while picture and sound go from phone to phone.
 * Nothing outlasts a restart: a phone whose stay is unknown enters anew.
 */
export class Rooms {
  private readonly stays = new Map<string, Guest>()
  /** What somebody is told whose stay was ended by others. */
  private readonly sentOut = new Map<string, string>()
  private arrivals = 0

  constructor(
    private readonly askPlatform: AskPlatform,
    readonly mediaServers: MediaServer[] = [],
  ) {}

  /** The id of the new stay. Nobody is in a room twice: the later one stays, whichever the platform answers first. */
  async enter(entry: Entry): Promise<string> {
    const arrival = ++this.arrivals
    await checkEntry(this.askPlatform, entry)
    return this.seat(entry.roomId, entry.userId, arrival)
  }

  private seat(roomId: string, userId: string, arrival: number): string {
    for (const [stay, guest] of this.stays) {
      if (guest.roomId !== roomId || guest.userId !== userId) continue
      if (guest.arrival > arrival) refuse(elsewhere)
      this.sendOut(stay, elsewhere)
    }
    const others = this.guestsOf(roomId)
    if (others.length >= mostGuests) refuse(`会议室已满，最多${mostGuests}人同时视频`)
    const stay = randomUUID()
    const timer = setTimeout(() => this.leave(stay), silence)
    const guest: Guest = { id: randomUUID(), roomId, userId, arrival, heard: 0, news: [], silence: timer }
    this.stays.set(stay, guest)
    for (const other of others) {
      tell(other, { type: 'enter', guest: guest.id, userId, calls: true })
      tell(guest, { type: 'enter', guest: other.id, userId: other.userId, calls: false })
    }
    return stay
  }

  async newsFor(stay: string, heard: number): Promise<News[]> {
    const guest = this.guest(stay)
    guest.heard += guest.news.splice(0, heard - guest.heard).length
    if (!guest.news.length) {
      await new Promise<void>((resolve) => {
        guest.wake = resolve
        setTimeout(resolve, patience)
      })
    }
    return [...this.guest(stay).news]
  }

  passOn(stay: string, to: string, signal: Signal): void {
    const { id, roomId } = this.guest(stay)
    const other = this.guestsOf(roomId).find((guest) => guest.id === to)
    if (other && other.news.length < mostNews) tell(other, { type: 'signal', guest: id, signal })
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
    setTimeout(() => this.sentOut.delete(stay), memory).unref()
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
