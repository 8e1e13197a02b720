import { ref, shallowRef } from 'vue'
import type { Missing, Signal } from './signalling'

export interface Arrival {
  /** The part of what was sent. */
  lost: number
  /** For how many seconds the line holds things up. */
  delay: number
  /** What seems to fit through the way up beside the sound, in bits a second. */
  capacity: number
}

/** Sound and picture between this phone and that of another guest, or a media server. */
export class Link {
  /** What comes from the other one. */
  readonly stream = new MediaStream()
  readonly connected = ref(false)
  readonly hasPicture = ref(false)
  /** What the other one has told of its own sound and picture. */
  readonly missing = shallowRef<Missing[]>([])
  private readonly connection: RTCPeerConnection
  private readonly sound = new Audio()
  private isDirect = false
  private isLarge = false
  private arrived = { packets: 0, lost: 0, quickest: Infinity }

  /** Of the two ends the one that calls makes the offers, now and after an interruption. */
  constructor(
    private readonly calls: boolean,
    iceServers: RTCIceServer[],
    private readonly tell: (signal: Signal) => void,
  ) {
    const connection = (this.connection = new RTCPeerConnection({ iceServers }))
    connection.ontrack = ({ track }) => {
      this.stream.addTrack(track)
      if (track.kind === 'audio') this.play()
      else this.hasPicture.value = true
    }
    // A media server waits for phones at an address that all of them know.
    connection.onicecandidate = ({ candidate }) => candidate && this.isDirect && tell({ candidate })
    connection.onconnectionstatechange = () => {
      this.connected.value = connection.connectionState === 'connected'
      if (/disconnected|failed/.test(connection.connectionState)) this.repair()
    }
    if (calls) connection.onnegotiationneeded = () => this.describe()
  }

  /** Sends this phone's sound and picture to another one, and takes that one's. */
  exchange(own: MediaStream): void {
    this.isDirect = true
    for (const kind of ['audio', 'video']) {
      const track = own.getTracks().find((each) => each.kind === kind)
      if (track) this.connection.addTrack(track, own)
      // Who sends nothing still hears and sees.
      else if (this.calls) this.connection.addTransceiver(kind, { direction: 'recvonly' })
    }
  }

  /** Sends them to a media server, for whoever wants them. Without a microphone it still says that somebody is here. */
  publish(own: MediaStream): void {
    const [sound] = own.getAudioTracks()
    const [picture] = own.getVideoTracks()
    this.connection.addTransceiver(sound ?? 'audio', { direction: 'sendonly' })
    if (picture) this.connection.addTransceiver(picture, { direction: 'sendonly', sendEncodings: sizes })
  }

  async take({ description, candidate, missing }: Signal): Promise<void> {
    if (missing) this.missing.value = missing
    if (candidate) await this.connection.addIceCandidate(candidate)
    if (!description) return
    await this.connection.setRemoteDescription(description)
    if (description.type === 'offer') await this.describe()
  }

  /** Looks for a new way to the other end when the old one is gone. A media server can't find any: it begins anew. */
  repair(): void {
    if (this.connected.value) return
    if (this.isDirect && this.calls) this.connection.restartIce()
    if (!this.isDirect && this.connection.remoteDescription) this.tell({ isCut: true })
  }

  /** Sends this from now on in place of what it has sent of the kind. */
  replace(track: MediaStreamTrack): void {
    const sender = this.connection.getSenders().find((each) => each.track?.kind === track.kind)
    void sender?.replaceTrack(track)
  }

  /** Asks a media server for this size. */
  ask(large: boolean): void {
    if (!this.connected.value || large === this.isLarge) return
    this.isLarge = large
    this.tell({ large })
  }

  /** Lets the picture rest, or sends it again. */
  async rest(isResting: boolean): Promise<void> {
    const sender = this.connection.getSenders().find((each) => each.track?.kind === 'video')
    const parameters = sender?.getParameters()
    if (!parameters?.encodings.some(({ active }) => active === isResting)) return
    for (const encoding of parameters.encodings) encoding.active = !isResting
    await sender!.setParameters(parameters)
  }

  /** How things have come since the last look. */
  async arrival(): Promise<Arrival> {
    const before = this.arrived
    const now = { packets: 0, lost: 0, quickest: before.quickest }
    let [delay, capacity] = [0, Infinity]
    for (const each of (await this.statistics()).values()) {
      if (each.type === 'inbound-rtp') {
        now.packets += each.packetsReceived ?? 0
        now.lost += each.packetsLost ?? 0
      }
      if (!each.nominated || !each.currentRoundTripTime) continue
      now.quickest = Math.min(now.quickest, each.currentRoundTripTime)
      delay = each.currentRoundTripTime - now.quickest
      capacity = each.availableOutgoingBitrate ?? Infinity
    }
    this.arrived = now
    const lost = now.lost - before.lost
    return { lost: lost / (lost + now.packets - before.packets || 1), delay, capacity }
  }

  async statistics(): Promise<Map<string, Statistics>> {
    return (await this.connection.getStats()) as Map<string, Statistics>
  }

  close(): void {
    this.connection.close()
    this.sound.srcObject = null
  }

  private async describe(): Promise<void> {
    await this.connection.setLocalDescription()
    if (this.connection.localDescription) this.tell({ description: this.connection.localDescription })
  }

  /** The sound needs no picture on the screen. Some phones play none before they are touched. */
  private play(): void {
    this.sound.srcObject = this.stream
    this.sound.play().catch((error: DOMException) => {
      if (error.name === 'NotAllowedError') addEventListener('pointerdown', () => this.play(), { once: true })
    })
  }
}

/** The picture as it is, and one for narrow lines; the media server wants the large one first. */
const sizes: RTCRtpEncodingParameters[] = [
  { rid: 'large', maxBitrate: 350_000 },
  { rid: 'small', maxBitrate: 80_000, scaleResolutionDownBy: 4 },
]

/** What a connection says of itself; each kind has some of these. */
interface Statistics {
  type: string
  packetsReceived?: number
  packetsLost?: number
  nominated?: boolean
  /** In seconds. */
  currentRoundTripTime?: number
  availableOutgoingBitrate?: number
}
