import { randomUUID } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { CameraEntry, News, Signal } from '../src/platform/video-room/signalling'
import { Broadcast } from './broadcast'
import { lost } from './camera-stream'
import { askAddress, livePath, type AskPlatform } from './door'
import type { Handle, MediaServer } from './media-server'
import { refuse, type Refusal } from './refusal'
import { patience, silence } from './rooms'

/** A phone shows one picture at a time. Each can burden this machine, so nobody opens them by the hundred. */
const mostPictures = 5

interface Viewer {
  handle: Handle
  /** Tells why nothing more comes. */
  over: Promise<Refusal>
  leave: () => void
  silence: NodeJS.Timeout
}

/** Those who watch site cameras. What a camera sees now comes once for all of them, a recording for each anew. */
export class Cameras {
  private readonly viewers = new Map<string, Viewer>()
  private readonly live = new Map<string, Broadcast>()
  /** What is open, or being opened, for whom. */
  private readonly pictures = new Set<{ token: string }>()

  constructor(
    private readonly askPlatform: AskPlatform,
    private readonly mediaServers: MediaServer[] = [],
  ) {}

  has(stay: string): boolean {
    return this.viewers.has(stay)
  }

  /** Everybody is checked, even who watches what is on already. The phone answers the offer, and asks for news. */
  async watch(entry: CameraEntry): Promise<{ stay: string; offer?: RTCSessionDescriptionInit }> {
    const address = await askAddress(this.askPlatform, entry)
    if (!this.mediaServers.length) refuse('未配置视频服务，无法播放')
    const picture = this.openPicture(entry)
    const broadcast = this.broadcastOf(entry, address)
    let lose = () => {}
    const gone = new Promise<Refusal>((resolve) => (lose = () => resolve(lost)))
    const { handle, offer } = await broadcast.join(lose).catch((error) => {
      this.pictures.delete(picture)
      throw error
    })
    const stay = randomUUID()
    this.viewers.set(stay, {
      handle,
      over: Promise.race([broadcast.over, gone]),
      leave: () => {
        this.pictures.delete(picture)
        broadcast.leave(handle)
      },
      silence: setTimeout(() => this.leave(stay), silence),
    })
    return { stay, offer }
  }

  /** There are no news but the end. */
  async newsFor(stay: string): Promise<News[]> {
    const why = await Promise.race([this.viewer(stay).over, wait(patience)])
    if (!why) return []
    this.leave(stay)
    throw why
  }

  async passOn(stay: string, signals: { signal: Signal }[]): Promise<void> {
    const { handle } = this.viewer(stay)
    for (const { signal } of signals)
      if (signal.description) await handle.request({ request: 'start' }, signal.description)
  }

  leave(stay: string): void {
    const viewer = this.viewers.get(stay)
    if (!viewer) return
    clearTimeout(viewer.silence)
    this.viewers.delete(stay)
    viewer.leave()
  }

  /** Whoever watches has just given a sign of life. */
  private viewer(stay: string): Viewer {
    const viewer = this.viewers.get(stay)
    if (!viewer) throw lost
    viewer.silence.refresh()
    return viewer
  }

  private openPicture({ token }: CameraEntry) {
    const open = [...this.pictures].filter((picture) => picture.token === token)
    if (open.length >= mostPictures) refuse('打开的摄像头过多，请稍后重试')
    const picture = { token }
    this.pictures.add(picture)
    return picture
  }

  private broadcastOf({ asked, from }: CameraEntry, address: string): Broadcast {
    if (asked.path !== livePath) return new Broadcast(address, this.mediaServers, from)
    const camera = String(asked.data.cameraIndexCode)
    const present = this.live.get(camera)
    if (present) return present
    const broadcast = new Broadcast(address, this.mediaServers)
    this.live.set(camera, broadcast)
    void broadcast.over.then(() => this.live.delete(camera))
    return broadcast
  }
}
