import type { RoomService } from '../video-room'
import { Link } from '../video-room/link'
import { notNow, pause, Refusal, Stay, stayIsOver, type CameraEntry } from '../video-room/signalling'
import { isPaused, watchPictures } from './watching'

/** A camera that no browser can open: its picture comes as those of the others in a room do. */
export interface Camera {
  service: RoomService
  /** Read at every try: after an interruption the session may be a newer one. */
  entry: () => CameraEntry
}

/** Shows a camera in a video element, through any interruption, until somebody closes it. */
export class CameraPicture {
  private closed = false
  private stay?: Stay
  private link?: Link

  constructor(
    private readonly video: HTMLVideoElement,
    private readonly camera: Camera,
    /** The second of the recording that was shown last. */
    private reached: number,
    private readonly onRefused: (refusal: Refusal) => void,
  ) {
    void this.show()
  }

  /** Tells the second that was reached. */
  close(): number {
    this.closed = true
    this.disconnect()
    this.video.srcObject = null
    return this.reached
  }

  private async show(): Promise<void> {
    while (!this.closed) {
      try {
        await this.watch()
      } catch (error) {
        if (this.closed) return
        if (error instanceof Refusal && !this.mayComeBack(error)) return this.onRefused(error)
        await pause()
      }
      if (!this.closed) this.disconnect()
      if (isPaused(this.video)) await new Promise((resolve) => (this.video.onplay = resolve))
    }
  }

  /** Returns when another connection is needed, or none while the picture is paused. */
  private async watch(): Promise<void> {
    const { service, entry } = this.camera
    const { stay, offer } = await Stay.watch(service.server, { ...entry(), from: this.reached })
    if (this.closed) return stay.end()
    let isCut = false
    const link = new Link(false, service.iceServers, (signal) => {
      if (signal.isCut) isCut = true
      else stay.tell('', signal)
    })
    this.stay = stay
    this.link = link
    this.video.srcObject = link.stream
    this.followFrom(this.reached)
    await link.take({ description: offer })
    while (!isCut && !isPaused(this.video)) {
      await stay.news().catch((error) => (error instanceof Refusal ? Promise.reject(error) : pause()))
    }
  }

  private followFrom(start: number): void {
    const isMoving = watchPictures(this.video)
    this.video.ontimeupdate = () => {
      if (isMoving()) this.reached = start + this.video.currentTime
    }
  }

  private mayComeBack({ code }: Refusal): boolean {
    return code === stayIsOver || (code === notNow && this.video.readyState > this.video.HAVE_NOTHING)
  }

  /** A picture that is paused stays. */
  private disconnect(): void {
    this.video.ontimeupdate = null
    this.stay?.end()
    this.link?.close()
    this.stay = this.link = undefined
  }
}
