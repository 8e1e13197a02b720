import { ParameterSets } from './parameter-sets'
import { Refusal } from './refusal'
import { RtspConnection } from './rtsp'

/** A camera that is silent for so long has gone; in ms. */
const patience = 10_000
/** Most cameras stop when nobody has spoken to them for a minute; in ms. */
const betweenSigns = 20_000
/** Of the times that stand in the packets. */
const ticksPerSecond = 90_000

/** The moving picture of one camera, live or recorded. */
export class CameraStream {
  /** Tells why nothing more comes, for whoever is watching. */
  readonly over: Promise<Refusal>
  private readonly connection: RtspConnection
  private readonly signs: NodeJS.Timeout
  private silence?: NodeJS.Timeout
  private finish!: (why: Refusal) => void
  private parameterSets?: ParameterSets
  private plays = false
  /** In seconds of a recording. */
  private from = 0
  private reached = 0
  private end = Infinity
  private firstTime?: number

  /** `deliver` gets the picture piece by piece, as packets of RTP. */
  constructor(
    address: string,
    private readonly deliver: (packet: Buffer) => void,
  ) {
    this.over = new Promise((resolve) => (this.finish = resolve))
    this.connection = new RtspConnection(
      address,
      (packet) => this.take(packet),
      () => this.stop(refused),
    )
    this.signs = setInterval(() => this.connection.greet(), betweenSigns)
    void this.over.then(() => {
      clearInterval(this.signs)
      clearTimeout(this.silence)
      this.connection.close()
    })
  }

  async prepare(): Promise<void> {
    try {
      await this.open()
    } catch {
      throw await this.over
    }
  }

  private async open(): Promise<void> {
    this.expectWord()
    const { head, body } = await this.connection.ask('DESCRIBE', undefined, { Accept: 'application/sdp' })
    const picture = body.split(/^m=/m).find((media) => media.startsWith('video')) ?? ''
    if (!/^a=rtpmap:\d+ H264\//im.test(picture)) {
      this.finish(otherFormat)
      throw otherFormat
    }
    await this.connection.ask('SETUP', this.trackOf(picture, head), {
      Transport: 'RTP/AVP/TCP;unicast;interleaved=0-1',
    })
    clearTimeout(this.silence)
    this.parameterSets = new ParameterSets(picture)
    this.end = Number(/^a=range: *npt *= *[\d.]+ *- *([\d.]+)/im.exec(body)?.[1] ?? Infinity)
  }

  /**
   * Only now the camera begins to send: so a recording is seen from its start, and the first thing that comes is a
   * whole picture.
   */
  play(from = 0): void {
    this.from = from
    this.expectWord()
    this.connection.ask('PLAY', undefined, { Range: `npt=${from.toFixed(3)}-` }).catch(() => undefined)
  }

  close(): void {
    this.finish(lost)
  }

  /** Where the camera has one of its media: named in full, or as a continuation of its address. */
  private trackOf(media: string, head: string): string {
    const track = /^a=control:(\S+)/m.exec(media)?.[1] ?? ''
    if (/^rtsp:/i.test(track)) return track
    const root = /^content-base: *(\S+)/im.exec(head)?.[1] ?? this.connection.url
    return root.replace(/\/?$/, `/${track}`)
  }

  private take(packet: Buffer): void {
    if (isReport(packet)) return saysGoodbye(packet) ? this.finish(ended) : undefined
    this.plays = true
    this.silence?.refresh()
    const time = packet.readUInt32BE(4)
    this.firstTime ??= time
    this.reached = this.from + ((time - this.firstTime) >>> 0) / ticksPerSecond
    for (const each of this.parameterSets?.complete(packet) ?? []) this.deliver(each)
  }

  private expectWord(): void {
    clearTimeout(this.silence)
    this.silence = setTimeout(() => this.stop(silent), patience)
  }

  /** Not every camera says goodbye at the end of a recording. */
  private stop(whyNothingCame: Refusal): void {
    const isAtEnd = this.reached > this.end - 1
    this.finish(this.plays ? (isAtEnd ? ended : lost) : whyNothingCame)
  }
}

const refused = new Refusal('摄像头拒绝连接')
const silent = new Refusal('摄像头没有响应')
const otherFormat = new Refusal('该摄像头的视频不是H.264格式，手机无法播放')
/** With this code a phone takes up the recording from its start, when its user wants so. */
const ended = new Refusal('录像已播放完', 410)
/** To a phone this means that it may watch anew. */
export const lost = new Refusal('', 404)

/** Beside the pieces of the picture come reports about them, whose kinds have numbers of their own. */
const isReport = (packet: Buffer) => packet[1] >= 192 && packet[1] <= 223
const goodbye = 203

/** Several reports may come in one packet, each with its length in words after its kind. */
function saysGoodbye(packet: Buffer): boolean {
  for (let at = 0; at + 4 <= packet.length; at += 4 + 4 * packet.readUInt16BE(at + 2)) {
    if (packet[at + 1] === goodbye) return true
  }
  return false
}
