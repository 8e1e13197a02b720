import type { Signal } from '../src/platform/video-room/signalling'
import { attachToOneOf, MediaServerDown, type Handle, type MediaServer } from './media-server'
import { PictureSize } from './picture-size'

/** All meetings share this one: who sees whom is decided here. */
const room = 1
/** In µs. On a narrow line a whole picture takes a second; after a longer gap the small ones stand in for the large. */
const longestGap = 3_000_000

/** What a media server does for one guest: it takes the guest's picture and sound once, and sends those of the others. */
export class Relay {
  /** By the guest whose picture runs there; those that wait for a picture have no handle yet. */
  private readonly links = new Map<string, Handle | undefined>()
  private readonly sizes = new Map<string, PictureSize>()

  private constructor(
    private readonly guest: string,
    private readonly up: Handle,
    private readonly feed: unknown,
    private readonly sends: Promise<void>,
    private readonly tell: (guest: string, signal: Signal) => void,
    private readonly lose: () => void,
  ) {
    this.links.set(guest, up)
  }

  /** Opens one on the least busy of the media servers. Its phone has to enter anew when that loses a connection. */
  static async open(
    servers: MediaServer[],
    guest: string,
    tell: (guest: string, signal: Signal) => void,
    lose: () => void,
  ): Promise<Relay> {
    let connected = () => {}
    const sends = new Promise<void>((resolve) => (connected = resolve))
    const up = await attachToOneOf(servers, 'videoroom', ({ type }) => {
      if (type === 'connected') connected()
      else if (type === 'gone') lose()
    })
    try {
      const { data } = await up.request({ request: 'join', ptype: 'publisher', room })
      return new Relay(guest, up, data.id, sends, tell, lose)
    } catch (error) {
      up.detach()
      throw error
    }
  }

  get server(): MediaServer {
    return this.up.server
  }

  /** Sends this guest the picture of another one, as soon as there is one. */
  watch({ guest, sends, feed }: Relay): void {
    this.links.set(guest, undefined)
    sends
      .then(() => this.subscribe(guest, feed))
      // Who has left meanwhile has nothing to send.
      .catch((error) => this.links.has(guest) && report(error))
  }

  private async subscribe(guest: string, feed: unknown): Promise<void> {
    if (!this.links.has(guest)) return
    const handle = await this.server.attach('videoroom', (event) => {
      if (event.type === 'gone') this.lose()
      else if (event.type === 'told') this.sizes.get(guest)?.hear(event.data.substream)
    })
    if (!this.links.has(guest)) return handle.detach()
    this.links.set(guest, handle)
    this.sizes.set(guest, new PictureSize(handle))
    const { jsep } = await handle.request({
      request: 'join',
      ptype: 'subscriber',
      room,
      autoupdate: false,
      streams: [{ feed, substream: 0, fallback: longestGap }],
    })
    this.tell(guest, { description: jsep })
  }

  /** Hands on what the phone says about one of its links. */
  async take(guest: string, signal: Signal): Promise<void> {
    await this.handOn(guest, signal).catch(report)
  }

  private async handOn(guest: string, { description, candidate, isCut, large }: Signal): Promise<void> {
    const handle = this.links.get(guest)
    if (!handle) return
    if (isCut) return this.lose()
    if (candidate) await handle.trickle(candidate)
    if (large !== undefined) await this.sizes.get(guest)?.change(large)
    if (!description) return
    const request = guest === this.guest ? 'configure' : 'start'
    const { jsep } = await handle.request({ request }, description)
    if (jsep) this.tell(guest, { description: jsep })
  }

  /** Ends the link on which another guest's picture comes. */
  forget({ guest }: Relay): void {
    this.links.get(guest)?.detach()
    this.links.delete(guest)
    this.sizes.delete(guest)
  }

  close(): void {
    for (const handle of this.links.values()) handle?.detach()
    this.links.clear()
  }
}

/** A media server that is down ends the stays of its guests, so there is nothing to add. */
function report(error: unknown): void {
  if (!(error instanceof MediaServerDown)) console.error(error)
}
