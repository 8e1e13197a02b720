import { ref } from 'vue'
import type { Signal } from './signalling'

/** Sound and picture between this phone and that of another guest. */
export class Link {
  /** What comes from the other one. */
  readonly stream = new MediaStream()
  readonly connected = ref(false)
  readonly hasPicture = ref(false)
  private readonly connection: RTCPeerConnection
  private readonly sound = new Audio()

  /** Of the two the one who calls makes the offers, now and after an interruption. */
  constructor(
    private readonly calls: boolean,
    own: MediaStream,
    iceServers: RTCIceServer[],
    private readonly tell: (signal: Signal) => void,
  ) {
    const connection = (this.connection = new RTCPeerConnection({ iceServers }))
    connection.ontrack = ({ track }) => {
      this.stream.addTrack(track)
      if (track.kind === 'audio') this.play()
      else this.hasPicture.value = true
    }
    connection.onicecandidate = ({ candidate }) => candidate && tell({ candidate })
    connection.onconnectionstatechange = () => {
      this.connected.value = connection.connectionState === 'connected'
      if (/disconnected|failed/.test(connection.connectionState)) this.repair()
    }
    if (calls) connection.onnegotiationneeded = () => this.describe()
    for (const kind of ['audio', 'video']) {
      const track = own.getTracks().find((each) => each.kind === kind)
      if (track) connection.addTrack(track, own)
      // Who sends nothing still hears and sees.
      else if (calls) connection.addTransceiver(kind, { direction: 'recvonly' })
    }
  }

  async take({ description, candidate }: Signal): Promise<void> {
    if (candidate) await this.connection.addIceCandidate(candidate)
    if (!description) return
    await this.connection.setRemoteDescription(description)
    if (description.type === 'offer') await this.describe()
  }

  /** Looks for a new way to the other phone when the old one is gone. */
  repair(): void {
    if (this.calls && !this.connected.value) this.connection.restartIce()
  }

  /** Sends another picture from now on. */
  replacePicture(track: MediaStreamTrack): void {
    const sender = this.connection.getSenders().find((each) => each.track?.kind === 'video')
    void sender?.replaceTrack(track)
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
