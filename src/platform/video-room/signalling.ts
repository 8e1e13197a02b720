import { timeLimit } from '../time-limit'

/**
 * The way to the server that brings the people of a room together: short requests over plain HTTP, which pass every
 * proxy. Whoever stops asking for news has left the room.
 */

/** What somebody shows to be let into a room. */
export interface Entry {
  /** The application that the room belongs to. */
  appId: string
  roomId: string
  /** The name by which the others see this person. */
  userId: string
  /** The session with the platform. It goes into the body of one request, never into an address. */
  token: string
  /** The request to which the platform has answered with this room; the server of the rooms repeats it. */
  asked: { path: string; data: object }
}

/** What somebody shows to see the picture of a site camera. */
export interface CameraEntry {
  token: string
  /** The request to which the platform has answered with the camera's address. */
  asked: { path: string; data: Record<string, unknown> }
  /** The second at which a recording begins. */
  from?: number
}

/** What happened in a room. A guest is one stay of a person, from entering to leaving. */
export type News =
  /** The first news where a media server stands between the phones: this one sends its picture there, once, as this guest. */
  | { type: 'relay'; guest: string }
  /** Somebody is there. Of two phones the one that came later calls the other; a media server calls all of them. */
  | { type: 'enter'; guest: string; userId: string; calls: boolean }
  | { type: 'exit'; guest: string }
  | { type: 'signal'; guest: string; signal: Signal }

/** What the two ends of a link tell each other. */
export interface Signal {
  description?: RTCSessionDescriptionInit
  candidate?: RTCIceCandidateInit
  /** The way to the media server is gone, as when a phone changes its network. */
  isCut?: boolean
  /** Which of the two sizes a media server is to send. */
  large?: boolean
  /** What doesn't come to the other guest at the moment. */
  missing?: Missing[]
}

/** Its microphone or camera is off, or its line has no room for a picture. */
export const whatCanBeMissing = ['audio', 'video', 'line'] as const
export type Missing = (typeof whatCanBeMissing)[number]

/** The server said no; the text is for the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message)
  }
}

/** The server knows nothing of a stay, because it has ended or was silent for too long. */
export const stayIsOver = 404
/** No pictures can be had at the moment. */
export const notNow = 503

/** A question for news is answered after 2 seconds at the latest; what takes much longer is lost. */
const timeOut = 5_000
/** An entry waits for the platform too, and descriptions of many links need their time on a narrow line. */
const longTimeOut = 12_000
/** Somebody who wants to watch a camera waits for the camera as well. */
const cameraTimeOut = 25_000

/** So many signals travel together: each can have some 10 KB. */
const mostSignals = 20

export class Stay {
  private heard = 0
  private readonly unsent: { guest: string; signal: Signal }[] = []
  private sending = false

  private constructor(
    private readonly server: string,
    private readonly id: string,
  ) {}

  static async begin(server: string, entry: Entry): Promise<Stay> {
    return new Stay(server, await post<string>(`${server}enter`, entry, { limit: longTimeOut }))
  }

  /** Watches a camera, whose offer of a connection awaits an answer. */
  static async watch(server: string, entry: CameraEntry) {
    const { stay, offer } = await post<{ stay: string; offer: RTCSessionDescriptionInit }>(
      `${server}watch`,
      entry,
      { limit: cameraTimeOut },
    )
    return { stay: new Stay(server, stay), offer }
  }

  /** Waits for what happens next; nothing for a while is an answer too. */
  async news(): Promise<News[]> {
    const news = await post<News[]>(`${this.server}news`, { stay: this.id, heard: this.heard })
    this.heard += news.length
    return news
  }

  /** Signals arrive in their order; without a connection they wait for it. */
  tell(guest: string, signal: Signal): void {
    this.unsent.push({ guest, signal })
    if (!this.sending) void this.send()
  }

  /** What comes up while a request is under way goes with the next one. */
  private async send(): Promise<void> {
    this.sending = true
    while (this.unsent.length) {
      const signals = this.unsent.slice(0, mostSignals)
      try {
        await post(`${this.server}signal`, { stay: this.id, signals }, { limit: longTimeOut })
      } catch (error) {
        if (!(error instanceof Refusal)) {
          await pause()
          continue
        }
      }
      this.unsent.splice(0, signals.length)
    }
    this.sending = false
  }

  end(): void {
    post(`${this.server}leave`, { stay: this.id }, { keepalive: true }).catch(() => undefined)
  }
}

/** The time between two tries to reach the server. */
export const pause = () => new Promise((resolve) => setTimeout(resolve, 1000))

async function post<T>(url: string, body: object, { keepalive = false, limit = timeOut } = {}): Promise<T> {
  const response = await fetch(url, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    signal: timeLimit(limit),
    // Sent even while the window closes.
    keepalive,
  })
  if (!response.ok) throw new Error(`status ${response.status}`)
  const { code, msg, data } = (await response.json()) as { code: number; msg: string; data: T }
  if (code !== 200) throw new Refusal(msg, code)
  return data
}
