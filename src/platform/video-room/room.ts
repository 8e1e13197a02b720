import { shallowReactive, shallowRef } from 'vue'
import { openDevices, openOtherCamera } from './devices'
import { Link } from './link'
import { Sizes } from './sizes'
import { notNow, pause, Refusal, Stay, stayIsOver, type Entry, type News } from './signalling'

/** What happens in a room. */
export type StateChange =
  /** In the room: at first, and again after an interruption. */
  | { type: 'onEnterRoom' }
  | { type: 'onUserEnter' | 'onUserExit'; userId: string }
  /** The camera of another user has gone off. With a new picture that user enters anew. */
  | { type: 'onUserVideoAvailable'; userId: string; available: false }
  /** The phone has no microphone, or its user has refused it. */
  | { type: 'onMicrophoneMissing' }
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
  /** The links to the other guests, and the one without a name on which a media server takes this phone's picture. */
  private readonly links = shallowReactive(new Map<string, { userId?: string; link: Link }>())
  private readonly sizes = new Sizes()
  private stay?: Stay
  /** Why this phone is not in the room; nothing while it is. */
  private trouble?: string
  private left = false
  /** While devices are being opened, no others are: one of the two pictures would stay on, in nobody's hands. */
  private opening = true

  constructor(
    private readonly service: RoomService,
    private readonly entry: () => Entry,
    private readonly report: (change: StateChange) => void,
  ) {}

  /** Joins the room and stays there, through any interruption, until somebody leaves it. */
  async joinRoom(): Promise<void> {
    const own = await openDevices()
    this.opening = false
    this.use(own)
    if (!own.getAudioTracks().length) this.report({ type: 'onMicrophoneMissing' })
    const timer = setInterval(() => this.isRelayed && this.sizes.look(this.guests()), 1_000)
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
    stop(this.own.value)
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
    if (this.opening) return
    this.opening = true
    const old = this.own.value.getVideoTracks().shift()
    const picture = await openOtherCamera(old)
    this.opening = false
    if (!picture) return old && this.loseCamera()
    this.use(new MediaStream([...this.own.value.getAudioTracks(), picture]))
    if (old) for (const { link } of this.links.values()) link.replacePicture(picture)
    else this.enterAnew()
  }

  private use(own: MediaStream): void {
    if (this.left) return stop(own)
    this.own.value = own
    for (const picture of own.getVideoTracks()) picture.onended = () => this.loseCamera()
  }

  private loseCamera(): void {
    this.own.value = new MediaStream(this.own.value.getAudioTracks())
    for (const [guest, { userId }] of this.links) if (userId) this.stay?.tell(guest, { cameraOff: true })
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
        this.tellOf(error instanceof Refusal ? error.message : '网络已断开')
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
    const { userId, link } = other
    if (news.type === 'exit') this.forget(news.guest)
    else if (news.signal.cameraOff && userId)
      this.report({ type: 'onUserVideoAvailable', userId, available: false })
    // What belongs to a connection that has been replaced meanwhile changes nothing.
    else link.take(news.signal).catch(() => undefined)
  }

  private meet({ guest, userId, calls }: News & { type: 'enter' }): void {
    const link = this.connect(guest, !calls, userId)
    if (!this.isRelayed) link.exchange(this.own.value)
    this.report({ type: 'onUserEnter', userId })
  }

  private get isRelayed(): boolean {
    return [...this.links.values()].some(({ userId }) => !userId)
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

function stop(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop()
}
