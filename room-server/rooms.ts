import { randomUUID } from 'node:crypto'
import type { Entry, News, Signal } from '../src/platform/video-room/signalling'
import { checkEntry, type AskPlatform } from './door'
import type { MediaServer } from './media-server'
import { Refusal, refuse } from './refusal'
import { Relay } from './relay'

/** Who are connected directly: each phone sends its picture to every other one. */
const mostGuests = 6
/** How long a question for news waits for some, and after what silence a guest has gone, in ms. */
export const patience = 2_000
export const silence = 8_000
/** Five others need some 200 news to get connected. */
const mostNews = 500
/** For so long a phone without a signal can still learn why it was sent out, in ms. */
const memory = 600_000

const elsewhere = '您已在其他设备上进入此会议'

/** Another application may give the same number to a room of its own. */
type RoomKey = Pick<Entry, 'appId' | 'roomId'>

interface Guest extends RoomKey {
  /** Known to the other guests, unlike the id of the stay. */
  id: string
  stay: string
  userId: string
  arrival: number
  /** How many news the guest has confirmed, and those that came since. */
  heard: number
  news: News[]
  /** Ends the waiting for news. */
  wake?: () => void
  silence?: NodeJS.Timeout
  /** Only with a media server. */
  relay?: Relay
}

/**
 * The live video rooms. Picture and sound go through a media server, or, where there is none, from phone to phone; the
 * rooms pass on what it takes to connect them. Nothing outlasts a restart: a phone whose stay is unknown enters anew.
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
    const { appId, roomId, userId } = entry
    const [id, stay] = [randomUUID(), randomUUID()]
    const guest: Guest = { id, stay, appId, roomId, userId, arrival: ++this.arrivals, heard: 0, news: [] }
    await checkEntry(this.askPlatform, entry)
    if (this.mediaServers.length) guest.relay = await this.openRelay(guest)
    try {
      this.seat(guest)
    } catch (error) {
      guest.relay?.close()
      throw error
    }
    return stay
  }

  /** A room lives on one media server: that of whoever is there already. */
  private async openRelay(guest: Guest): Promise<Relay> {
    const home = () => this.guestsOf(guest)[0]?.relay?.server
    const present = home()
    const relay = await Relay.open(
      present ? [present] : this.mediaServers,
      guest.id,
      (other, signal) => tell(guest, { type: 'signal', guest: other, signal }),
      () => this.leave(guest.stay),
    )
    if ((home() ?? relay.server) === relay.server) return relay
    relay.close()
    return this.openRelay(guest)
  }

  private seat(guest: Guest): void {
    const { id, stay, userId, relay } = guest
    for (const other of this.guestsOf(guest)) {
      if (other.userId !== userId) continue
      if (other.arrival > guest.arrival) refuse(elsewhere)
      this.sendOut(other.stay, elsewhere)
    }
    const others = this.guestsOf(guest)
    if (!relay && others.length >= mostGuests) refuse(`会议室已满，最多${mostGuests}人同时视频`)
    guest.silence = setTimeout(() => this.miss(guest), silence)
    this.stays.set(stay, guest)
    if (relay) tell(guest, { type: 'relay', guest: id })
    for (const other of others) {
      tell(other, { type: 'enter', guest: id, userId, calls: true })
      tell(guest, { type: 'enter', guest: other.id, userId: other.userId, calls: !!relay })
      if (other.relay) relay?.watch(other.relay)
      if (relay) other.relay?.watch(relay)
    }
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

  /** Each signal goes to the phone of this guest, or to the media server that stands in its place. */
  async passOn(stay: string, signals: { guest: string; signal: Signal }[]): Promise<void> {
    const sender = this.guest(stay)
    for (const { guest, signal } of signals) {
      if (sender.relay && !signal.missing) {
        await sender.relay.take(guest, signal)
        continue
      }
      const other = this.guestsOf(sender).find((each) => each.id === guest)
      if (other) tell(other, { type: 'signal', guest: sender.id, signal })
    }
  }

  /** A question for news can fail on a line that is full of the phone's sound and picture. */
  private miss({ stay, silence, relay }: Guest): void {
    if (relay?.receives) silence?.refresh()
    else this.leave(stay)
  }

  leave(stay: string): void {
    const guest = this.stays.get(stay)
    if (!guest) return
    clearTimeout(guest.silence)
    this.stays.delete(stay)
    guest.wake?.()
    guest.relay?.close()
    for (const other of this.guestsOf(guest)) {
      if (guest.relay) other.relay?.forget(guest.relay)
      tell(other, { type: 'exit', guest: guest.id })
    }
  }

  /** Sends everybody home. */
  close(room: RoomKey): void {
    for (const { stay } of this.guestsOf(room)) this.sendOut(stay, '会议已经结束')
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
    guest.silence?.refresh()
    return guest
  }

  private guestsOf({ appId, roomId }: RoomKey): Guest[] {
    return [...this.stays.values()].filter((guest) => guest.appId === appId && guest.roomId === roomId)
  }
}

function tell(guest: Guest, news: News): void {
  if (news.type === 'signal' && guest.news.length >= mostNews) return
  guest.news.push(news)
  guest.wake?.()
}
