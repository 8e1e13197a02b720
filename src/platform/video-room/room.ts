import { shallowReactive, shallowRef } from 'vue'
import { isSending, kinds, openDevices, openOtherCamera } from './devices'
import { Link } from './link'
import { Rest } from './rest'
import { Sizes } from './sizes'
import { notNow, pause, Refusal, Stay, stayIsOver, type Entry, type Missing, type News } from './signalling'

/** What happens in a room. */
export type StateChange =
  /** In the room: at first, and again after an interruption. */
  | { type: 'onEnterRoom' }
  | { type: 'onUserEnter' | 'onUserExit'; userId: string }
  /** Whether the others can hear this phone: its microphone may be refused, or taken by a call. */
  | { type: 'onMicrophone'; available: boolean }
  /** The connection is gone; the phone keeps trying. The text tells the user so. */
  | { type: 'onOffline'; text: string }
  /** Not let in, or sent out; the text tells the user why. */
  | { type: 'onRefused'; text: string }

/** The server of the rooms, and those that help phones of different networks to reach each other. */
export interface RoomService {
  server: string
  iceServers: RTCIceServer[]
}

/** The room that this phone is in: one at a time. */
export const present = shallowRef<Room>()

/** Leaves the room that this phone is in. */
export function exitRoom(): void {
  present.value?.leaveRoom()
  present.value = undefined
}

/** Shows the others what the other camera of this phone sees. */
export function switchCamera(): void {
  void present.value?.switchCamera()
}

// The others see at once that a window has closed. If it comes back after all, it enters anew.
addEventListener('pagehide', () => present.value?.enterAnew())

export class Room {
  /** This phone's own picture and sound. */
  readonly own = shallowRef(new MediaStream())
  /** What of them doesn't come to the others at the moment. */
  readonly missing = shallowRef<Missing[]>([])
  /** The links to the other guests, and the one without a name on which a media server takes this phone's picture. */
  private readonly links = shallowReactive(new Map<string, { userId?: string; link: Link }>())
  private readonly sizes = new Sizes()
  private readonly rest = new Rest()
  private isResting = false
  private stay?: Stay
  /** Why this phone is not in the room; nothing while it is. */
  private trouble?: string
  private left = false
  /** While devices are being opened, no others are: one of the two pictures would stay on, in nobody's hands. */
  private opening = false

  constructor(
    private readonly service: RoomService,
    private readonly entry: () => Entry,
    private readonly report: (change: StateChange) => void,
  ) {}

  /** Joins the room and stays there, through any interruption, until somebody leaves it. */
  async joinRoom(): Promise<void> {
    await this.openMissing()
    const timer = setInterval(() => this.lookAtLine(), 1_000)
    while (!this.left) {
      const news = await this.nextNews()
      if (!this.left) for (const each of news) this.take(each)
    }
    clearInterval(timer)
  }

  leaveRoom(): void {
    this.left = true
    this.stay?.end()
    this.hangUp()
    for (const track of this.own.value.getTracks()) track.stop()
    this.own.value = new MediaStream()
  }

  enterAnew(): void {
    this.stay?.end()
  }

  /** The connection to another user, who is in a room once only. */
  linkTo(userId: string): Link | undefined {
    return [...this.links.values()].find((other) => other.userId === userId)?.link
  }

  async switchCamera(): Promise<void> {
    const [present] = this.own.value.getVideoTracks()
    await this.open(() => openOtherCamera(present))
  }

  /** Opens what a call, a headset or another app has ended, or what the phone had not allowed. */
  async openMissing(): Promise<void> {
    await this.open(() => openDevices(this.own.value))
  }

  private async open(devices: () => Promise<MediaStreamTrack[]>): Promise<void> {
    if (this.opening || this.left) return
    this.opening = true
    const opened = await devices()
    this.opening = false
    if (this.left) for (const track of opened) track.stop()
    else this.use(opened)
  }

  private use(opened: MediaStreamTrack[]): void {
    const before = this.own.value.getTracks()
    const kept = before.filter(({ kind }) => !opened.some((track) => track.kind === kind))
    if (opened.length) this.own.value = new MediaStream([...kept, ...opened])
    for (const track of opened) {
      track.onended = () => this.lose()
      track.onmute = track.onunmute = () => this.tellMissing()
      for (const { link } of this.links.values()) link.replace(track)
    }
    // Nobody has a way yet for what this phone sends for the first time.
    if (kept.length + opened.length > before.length) this.enterAnew()
    this.tellMissing()
  }

  /** The phone needs a moment until what has been taken away can be opened again, or another microphone instead. */
  private async lose(): Promise<void> {
    this.tellMissing()
    await pause()
    if (document.visibilityState === 'visible') await this.openMissing()
  }

  /** Of a media server, what comes and goes can be chosen. */
  private async lookAtLine(): Promise<void> {
    const { up } = this
    if (!up?.connected.value) return
    await this.sizes.look(this.guests())
    this.isResting = this.rest.look(await up.arrival())
    await up.rest(this.isResting)
    this.tellMissing()
  }

  private tellMissing(): void {
    const missing: Missing[] = kinds.filter((kind) => !isSending(this.own.value, kind))
    if (this.isResting) missing.push('line')
    if (this.left || String(missing) === String(this.missing.value)) return
    this.missing.value = missing
    this.report({ type: 'onMicrophone', available: !missing.includes('audio') })
    for (const [guest, { userId }] of this.links) if (userId) this.stay?.tell(guest, { missing })
  }

  private async nextNews(): Promise<News[]> {
    try {
      const news = this.stay ? await this.stay.news() : await this.enter()
      this.tellOf('')
      return news
    } catch (error) {
      if (error instanceof Refusal && error.code !== notNow) {
        this.stay = undefined
        this.hangUp()
        if (error.code !== stayIsOver) this.refuse(error.message)
      } else {
        // On a narrow line a question can fail while the others hear and see this phone.
        if (!this.up?.connected.value) this.tellOf(error instanceof Refusal ? error.message : '网络已断开')
        await pause()
      }
      return []
    }
  }

  private async enter(): Promise<News[]> {
    this.stay = await Stay.begin(this.service.server, this.entry())
    if (this.left) this.stay.end()
    return []
  }

  private refuse(text: string): void {
    this.leaveRoom()
    this.report({ type: 'onRefused', text })
  }

  private tellOf(trouble: string): void {
    if (trouble === this.trouble) return
    this.trouble = trouble
    if (trouble) return this.report({ type: 'onOffline', text: `${trouble}，正在重新连接…` })
    this.report({ type: 'onEnterRoom' })
    for (const { link } of this.links.values()) link.repair()
  }

  private take(news: News): void {
    if (news.type === 'relay') return this.connect(news.guest, true).publish(this.own.value)
    if (news.type === 'enter') return this.meet(news)
    const other = this.links.get(news.guest)
    if (!other) return
    if (news.type === 'exit') this.forget(news.guest)
    // What belongs to a connection that has been replaced meanwhile changes nothing.
    else other.link.take(news.signal).catch(() => undefined)
  }

  private meet({ guest, userId, calls }: News & { type: 'enter' }): void {
    const link = this.connect(guest, !calls, userId)
    if (!this.up) link.exchange(this.own.value)
    if (this.missing.value.length) this.stay?.tell(guest, { missing: this.missing.value })
    this.report({ type: 'onUserEnter', userId })
  }

  /** The way to the media server, where there is one. */
  private get up(): Link | undefined {
    return [...this.links.values()].find(({ userId }) => !userId)?.link
  }

  private guests(): Link[] {
    return [...this.links.values()].filter(({ userId }) => userId).map(({ link }) => link)
  }

  private connect(guest: string, calls: boolean, userId?: string): Link {
    const link = new Link(calls, this.service.iceServers, (signal) => this.stay?.tell(guest, signal))
    this.links.set(guest, { userId, link })
    return link
  }

  private hangUp(): void {
    for (const guest of this.links.keys()) this.forget(guest)
  }

  private forget(guest: string): void {
    const other = this.links.get(guest)
    if (!other) return
    other.link.close()
    this.links.delete(guest)
    if (other.userId) this.report({ type: 'onUserExit', userId: other.userId })
  }
}
