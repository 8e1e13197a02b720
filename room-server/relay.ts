import type { Signal } from '../src/platform/video-room/signalling'
import { withLightSound, withoutReports } from './description'
import { attachToOneOf, MediaServerDown, type Handle, type MediaServer } from './media-server'
import { PictureSize } from './picture-size'

/** All meetings share this one: who sees whom is decided here. */
const room = 1
/** In µs. On a narrow line a whole picture takes a second; after a longer gap the small ones stand in for the large. */
const longestGap = 3_000_000

interface Link {
  /** Missing as long as there is no picture. */
  handle?: Handle
  size?: PictureSize
}

/** What a media server does for one guest: it takes the guest's picture and sound once, and sends those of the others. */
export class Relay {
  /** By the guest whose picture runs there. */
  private readonly links = new Map<string, Link>()

  private constructor(
    private readonly guest: string,
    private readonly up: Handle,
    private readonly feed: unknown,
    private readonly sends: Promise<void>,
    /** What comes from the phone at the moment. */
    private readonly coming: Set<string>,
    private readonly tell: (guest: string, signal: Signal) => void,
    private readonly lose: () => void,
  ) {
    this.links.set(guest, { handle: up })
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
    const coming = new Set<string>()
    const up = await attachToOneOf(servers, 'videoroom', (event) => {
      if (event.type === 'connected') connected()
      else if (event.type === 'gone') lose()
      else if (event.type === 'media') coming[event.comes ? 'add' : 'delete'](event.source)
    })
    try {
      const { data } = await up.request({ request: 'join', ptype: 'publisher', room })
      return new Relay(guest, up, data.id, sends, coming, tell, lose)
    } catch (error) {
      up.detach()
      throw error
    }
  }

  get server(): MediaServer {
    return this.up.server
  }

  /** Whether sound or picture comes from the phone. */
  get receives(): boolean {
    return this.coming.size > 0
  }

  /** Sends this guest the picture of another one, as soon as there is one. */
  watch({ guest, sends, feed }: Relay): void {
    const link: Link = {}
    this.links.set(guest, link)
    sends
      .then(() => this.subscribe(guest, link, feed))
      .catch((error) => {
        // Who has left meanwhile has nothing to send.
        if (!this.links.has(guest)) return
        report(error)
        this.lose()
      })
  }

  private async subscribe(guest: string, link: Link, feed: unknown): Promise<void> {
    if (!this.links.has(guest)) return
    const handle = await this.server.attach('videoroom', (event) => {
      if (event.type === 'gone') this.lose()
      else if (event.type === 'told') link.size?.hear(event.data.substream)
    })
    if (!this.links.has(guest)) return handle.detach()
    Object.assign(link, { handle, size: new PictureSize(handle) })
    const { jsep } = await handle.request({
      request: 'join',
      ptype: 'subscriber',
      room,
      autoupdate: false,
      streams: [{ feed, substream: 0, fallback: longestGap }],
    })
    this.tell(guest, { description: jsep && { ...jsep, sdp: withoutReports(jsep.sdp ?? '') } })
  }

  /** Hands on what the phone says about one of its links. */
  async take(guest: string, signal: Signal): Promise<void> {
    await this.handOn(guest, signal).catch(report)
  }

  private async handOn(guest: string, { description, isCut, large }: Signal): Promise<void> {
    const link = this.links.get(guest)
    if (!link?.handle) return
    if (isCut) return this.lose()
    if (large !== undefined) await link.size?.change(large)
    if (!description) return
    const request = guest === this.guest ? 'configure' : 'start'
    const { jsep } = await link.handle.request({ request }, description)
    if (jsep) this.tell(guest, { description: { ...jsep, sdp: withLightSound(jsep.sdp ?? '') } })
  }

  /** Ends the link on which another guest's picture comes. */
  forget({ guest }: Relay): void {
    this.links.get(guest)?.handle?.detach()
    this.links.delete(guest)
  }

  close(): void {
    for (const { handle } of this.links.values()) handle?.detach()
    this.links.clear()
  }
}

/** A media server that is down ends the stays of its guests, so there is nothing to add. */
function report(error: unknown): void {
  if (!(error instanceof MediaServerDown)) console.error(error)
}
