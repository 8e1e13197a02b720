import { randomUUID } from 'node:crypto'
import { EventEmitter, once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import { knownLines } from './description'
import { mediaServerSecret } from './secret'

/** The media server doesn't answer, or knows nothing of what was built on it. The log has it already. */
export class MediaServerDown extends Error {}

/** A plugin said no. Its own words can hold the address of a camera, so only their number goes on. */
export class PluginRefusal extends Error {
  constructor(
    request: string,
    readonly code: number,
  ) {
    super(`The media server refuses to ${request}: error ${code}`)
  }
}

export interface PluginRequest {
  request: string
  [field: string]: unknown
}

export interface PluginAnswer {
  data: Record<string, unknown>
  /** A description of the connection, for the phone at its other end. */
  jsep?: RTCSessionDescriptionInit
}

/** What a handle hears by itself, apart from the answers to its requests. */
export type MediaEvent =
  /** The phone is connected. */
  | { type: 'connected' }
  /** The sound or one size of the picture has begun to come from the phone, or fails to. */
  | { type: 'media'; source: string; comes: boolean }
  /** The connection is over, or the media server has gone. */
  | { type: 'gone' }
  /** The plugin has something to tell. */
  | ({ type: 'told' } & PluginAnswer)

type Listener = (event: MediaEvent) => void

/** In ms. The media server forgets whoever has given no sign of life for 20 seconds. */
const betweenSigns = 5_000
const patience = 8_000
/** A question for events is answered after 30 seconds at the latest. */
const longestPoll = 40_000
/** For so long one that has failed is only asked when no other answers. */
const rest = 60_000

/** A media server, and what runs there for this process: it ends with the last handle. */
export class MediaServer {
  private session?: Session
  private handles = 0
  isDown = false

  constructor(
    readonly url: string,
    private readonly secret = mediaServerSecret(),
  ) {}

  /** The number of handles: one for each picture that goes up or comes down. */
  get load(): number {
    return this.handles
  }

  /** Opens a handle of a plugin, such as "videoroom". Whoever has it detaches it, even when it has gone. */
  async attach(plugin: string, listener: Listener = () => undefined): Promise<Handle> {
    this.handles++
    try {
      const session = (this.session ??= new Session(this.url, this.secret, (reason) => this.lose(reason)))
      const id = await session.attach(plugin, listener)
      this.isDown = false
      return new Handle(this, session, id, () => this.release())
    } catch (error) {
      this.release()
      throw error
    }
  }

  private release(): void {
    if (--this.handles) return
    this.session?.end()
    this.session = undefined
  }

  private lose(reason: string): void {
    this.session = undefined
    if (!this.isDown) console.error(`The media server at ${this.url} doesn’t answer: ${reason}`)
    this.isDown = true
    setTimeout(() => (this.isDown = false), rest).unref()
  }
}

/** Those that an operator names; anything but an address ends the start. */
export function mediaServersAt(urls: string[]): MediaServer[] {
  const wrong = urls.find((url) => !/^https?:\/\/.+[^/]$/.test(url) || !URL.canParse(url))
  if (wrong === undefined) return urls.map((url) => new MediaServer(url))
  console.error('--media-server must be the whole address of its API, such as http://127.0.0.1:8088/janus')
  process.exit(1)
}

/** Opens a handle on the least busy of the servers that answer. */
export async function attachToOneOf(
  servers: MediaServer[],
  plugin: string,
  listener?: Listener,
): Promise<Handle> {
  const byLoad = servers.toSorted((one, other) => one.load - other.load)
  for (const server of byLoad.toSorted((one, other) => Number(one.isDown) - Number(other.isDown))) {
    try {
      return await server.attach(plugin, listener)
    } catch (error) {
      if (!(error instanceof MediaServerDown)) throw error
    }
  }
  throw new MediaServerDown('None of them answers')
}

/** One end of a connection, in the hands of a plugin. */
export class Handle {
  constructor(
    readonly server: MediaServer,
    private readonly session: Session,
    private readonly id: number,
    private readonly release: () => void,
  ) {}

  /** Resolves with the plugin's answer, however it sends it. */
  request(body: PluginRequest, description?: RTCSessionDescriptionInit): Promise<PluginAnswer> {
    // A phone offers what it sends, and answers an offer of what comes to it; the contrary ends the media server.
    const type = body.request === 'configure' ? 'offer' : 'answer'
    const jsep = description && { type, sdp: knownLines(description.sdp ?? '') }
    return this.session.request(this.id, body, jsep)
  }

  detach(): void {
    this.session.detach(this.id)
    this.release()
  }
}

/** What goes to and fro; each kind has some of these. */
interface Message {
  janus: string
  transaction?: string
  /** The handle that an event is about. */
  sender?: number
  data?: { id: number }
  plugindata?: { data: { error_code?: number } & Record<string, unknown> }
  jsep?: RTCSessionDescriptionInit
  mid?: string
  substream?: number
  receiving?: boolean
  error?: { code: number; reason: string }
}

class Session {
  private readonly listeners = new Map<number, Listener>()
  /** What plugins answer later, by the transaction of its request; any number can be under way. */
  private readonly answers = new EventEmitter().setMaxListeners(0)
  /** What is waited for at the moment. */
  private readonly waits = new Set<AbortController>()
  private isOver = false
  private readonly address: Promise<string>

  constructor(
    server: string,
    private readonly secret: string,
    private readonly lost: (reason: string) => void,
  ) {
    this.address = this.send(server, { janus: 'create' }).then(({ data }) => `${server}/${data!.id}`)
    void this.live()
  }

  async attach(plugin: string, listener: Listener): Promise<number> {
    const { data } = await this.post({ janus: 'attach', plugin: `janus.plugin.${plugin}` })
    this.listeners.set(data!.id, listener)
    return data!.id
  }

  detach(handle: number): void {
    this.listeners.delete(handle)
    this.post({ janus: 'detach' }, handle).catch(() => undefined)
  }

  /** A plugin answers at once, or first says only that it has heard. */
  async request(
    handle: number,
    body: PluginRequest,
    jsep?: { type: string; sdp: string },
  ): Promise<PluginAnswer> {
    const transaction = randomUUID()
    const later = this.inTime((signal) => once(this.answers, transaction, { signal }) as Promise<[Message]>)
    later.catch(() => undefined)
    const reply = await this.post({ janus: 'message', transaction, body, jsep }, handle)
    const [{ plugindata, ...answer }] = reply.janus === 'ack' ? await later : [reply]
    const data = plugindata?.data ?? {}
    if (data.error_code) throw new PluginRefusal(body.request, data.error_code)
    return { data, jsep: answer.jsep }
  }

  async post(message: object, handle?: number): Promise<Message> {
    const address = await this.address
    return this.send(handle ? `${address}/${handle}` : address, message)
  }

  /** Nothing more is heard of it, and what it had on the media server goes. */
  end(): void {
    this.stop()
    this.address.then((address) => this.send(address, { janus: 'destroy' })).catch(() => undefined)
  }

  private stop(): void {
    this.isOver = true
    for (const wait of this.waits) wait.abort()
  }

  private async live(): Promise<void> {
    try {
      await Promise.all([this.hear(), this.giveSigns()])
    } catch (error) {
      if (this.isOver) return
      this.stop()
      this.lost((error as Error).message)
      for (const listener of this.listeners.values()) listener({ type: 'gone' })
    }
  }

  private async hear(): Promise<void> {
    const question = `${await this.address}?maxev=100&apisecret=${this.secret}`
    while (!this.isOver)
      for (const event of [await this.ask(question, {}, longestPoll)].flat()) this.take(event)
  }

  private async giveSigns(): Promise<void> {
    while (!this.isOver) {
      await this.post({ janus: 'keepalive' })
      await wait(betweenSigns, undefined, { ref: false })
    }
  }

  private take(event: Message): void {
    const { janus, transaction, sender, plugindata, jsep, mid, substream, receiving } = event
    if (janus === 'timeout') throw new MediaServerDown('it has ended the session')
    if (janus === 'event' && transaction && this.answers.emit(transaction, event)) return
    const listener = this.listeners.get(sender ?? 0)
    if (janus === 'webrtcup') listener?.({ type: 'connected' })
    else if (janus === 'media')
      listener?.({ type: 'media', source: `${mid} ${substream}`, comes: !!receiving })
    else if (janus === 'hangup' || janus === 'detached') listener?.({ type: 'gone' })
    else if (janus === 'event') listener?.({ type: 'told', data: plugindata?.data ?? {}, jsep })
  }

  private async send(address: string, message: object): Promise<Message> {
    const body = JSON.stringify({ transaction: randomUUID(), ...message, apisecret: this.secret })
    return (await this.ask(address, { method: 'POST', body })) as Message
  }

  private async ask(address: string, init: RequestInit, limit?: number): Promise<Message | Message[]> {
    const reply = await this.inTime(async (signal) => {
      const response = await fetch(address, { ...init, signal })
      return (await response.json()) as Message | Message[]
    }, limit)
    if ('error' in reply && reply.error)
      throw new MediaServerDown(`${reply.error.code} ${reply.error.reason}`)
    return reply
  }

  /**
   * Gives up what takes too long, or belongs to a session that is over. Node 20 forgets a time limit inside
   * `AbortSignal.any`, and so would wait for ever.
   */
  private async inTime<T>(deed: (signal: AbortSignal) => Promise<T>, limit = patience): Promise<T> {
    const wait = new AbortController()
    const timer = setTimeout(() => wait.abort(new DOMException('', 'TimeoutError')), limit)
    this.waits.add(wait)
    try {
      return await deed(wait.signal)
    } catch (error) {
      const { name, cause } = error as Error & { cause?: { code?: string } }
      throw new MediaServerDown(cause?.code ?? name)
    } finally {
      clearTimeout(timer)
      this.waits.delete(wait)
    }
  }
}
