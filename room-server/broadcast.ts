import { lookup } from 'node:dns/promises'
import { CameraStream } from './camera-stream'
import { attachToOneOf, type Handle, type MediaServer } from './media-server'
import type { Refusal } from './refusal'

/** In ms. A camera that is silent for much less has gone. */
const longSilence = 60_000

/** The picture of one camera on its way through a media server, for as long as somebody watches it. */
export class Broadcast {
  private readonly camera: CameraStream
  private readonly stream: Promise<{ owner: Handle; id: number; target: string }>
  private watching = 0
  private plays = false

  /** A recording begins at a second of its own. */
  constructor(address: string, servers: MediaServer[], from = 0) {
    this.camera = new CameraStream(address, from)
    this.stream = this.prepare(servers)
    void this.over.then(() => this.end())
  }

  /** Tells why nothing more comes. */
  get over(): Promise<Refusal> {
    return this.camera.over
  }

  /** Makes a connection for one more phone, which has to answer the offer. */
  async join(onGone: () => void): Promise<{ handle: Handle; offer?: RTCSessionDescriptionInit }> {
    this.watching++
    let handle: Handle | undefined
    try {
      const { owner, id, target } = await this.stream
      handle = await owner.server.attach('streaming', ({ type }) => {
        if (type === 'connected') this.play(target)
        if (type === 'gone') onGone()
      })
      const { jsep } = await handle.request({ request: 'watch', id })
      return { handle, offer: jsep }
    } catch (error) {
      this.leave(handle)
      throw error
    }
  }

  leave(handle?: Handle): void {
    handle?.detach()
    if (!--this.watching) this.camera.close()
  }

  /** Only now the camera begins to send: so a recording is seen from its start. */
  private play(target: string): void {
    if (!this.plays) this.camera.play(target).catch(() => this.camera.close())
    this.plays = true
  }

  private async prepare(servers: MediaServer[]) {
    await this.camera.prepare()
    const owner = await attachToOneOf(servers, 'streaming', ({ type }) => {
      if (type === 'gone') this.camera.close()
    })
    try {
      await clearAway(owner)
      const { address } = await lookup(new URL(owner.server.url).hostname, 4)
      // Browsers refuse by its name what most cameras send, and play it all the same.
      const fmtp = 'profile-level-id=42e01f;packetization-mode=1'
      const media = [{ type: 'video', mid: 'video', codec: 'h264', pt: 96, fmtp, port: 0, iface: address }]
      const { data } = await owner.request({ request: 'create', type: 'rtp', media })
      const { id, ports } = data.stream as { id: number; ports: { port: number }[] }
      return { owner, id, target: `${address}:${ports[0].port}` }
    } catch (error) {
      owner.detach()
      throw error
    }
  }

  private async end(): Promise<void> {
    const stream = await this.stream.catch(() => undefined)
    await stream?.owner.request({ request: 'destroy', id: stream.id }).catch(() => undefined)
    stream?.owner.detach()
  }
}

/** What a room server leaves behind when it dies has been silent for long. */
async function clearAway(handle: Handle): Promise<void> {
  const { data } = await handle.request({ request: 'list' })
  for (const { id, media } of data.list as { id: number; media: { age_ms?: number }[] }[]) {
    if ((media[0]?.age_ms ?? 0) <= longSilence) continue
    // Another camera that is being opened may have cleared it away meanwhile.
    await handle.request({ request: 'destroy', id }).catch(() => undefined)
  }
}
