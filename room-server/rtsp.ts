import { createHash } from 'node:crypto'
import { connect, type Socket } from 'node:net'
import { unescape } from 'node:querystring'

interface Reply {
  status: number
  /** The first line and the headers. */
  head: string
  body: string
}

/** No answer of a camera is longer. */
const mostBytes = 128 * 1024

/**
 * A connection on which a camera is asked for its stream, and on which the stream comes, between the answers: so it
 * passes every firewall that lets the question pass.
 */
export class RtspConnection {
  /** The camera's address without its password. */
  readonly url: string
  private readonly socket: Socket
  private readonly login: string[]
  private unread: Buffer = Buffer.alloc(0)
  private questions = 0
  private waiting?: { resolve: (reply: Reply) => void; reject: (error: Error) => void }
  /** The answer in which the camera has demanded the password. */
  private challenge = ''
  private session = ''

  constructor(
    address: string,
    private readonly take: (packet: Buffer) => void,
    onClose: () => void,
  ) {
    const { hostname, port, username, password } = new URL(address)
    this.login = [unescape(username), unescape(password)]
    this.url = address.replace(/\/\/[^/]*@/, '//')
    this.socket = connect(Number(port || 554), hostname.replace(/[[\]]/g, ''))
    this.socket.on('data', (data) => this.read(data))
    // The error would name the address. That the connection has closed says enough.
    this.socket.on('error', () => undefined)
    this.socket.on('close', () => {
      this.waiting?.reject(new Error('The camera has closed the connection'))
      onClose()
    })
  }

  /** Asks one question after the other, and once more with the password when the camera demands it, or a new proof. */
  async ask(method: string, url = this.url, headers: Record<string, string> = {}): Promise<Reply> {
    let reply = await this.send(method, url, headers)
    if (reply.status === 401) {
      this.challenge = reply.head
      reply = await this.send(method, url, headers)
    }
    if (reply.status === 200) return reply
    this.close()
    throw new Error(`The camera answers with status ${reply.status}`)
  }

  /** Shows the camera that somebody is still there, whatever it answers. */
  greet(): void {
    this.send('OPTIONS', this.url, {}).catch(() => undefined)
  }

  close(): void {
    if (this.session) this.send('TEARDOWN', this.url, {}).catch(() => undefined)
    this.socket.removeAllListeners('data').resume().destroySoon()
  }

  private send(method: string, url: string, headers: Record<string, string>): Promise<Reply> {
    const all = {
      CSeq: ++this.questions,
      ...headers,
      ...(this.session && { Session: this.session }),
      ...(this.challenge && { Authorization: this.proof(method, url) }),
    }
    const lines = Object.entries(all).map(([name, value]) => `${name}: ${value}\r\n`)
    this.socket.write(`${method} ${url} RTSP/1.0\r\n${lines.join('')}\r\n`)
    return new Promise((resolve, reject) => (this.waiting = { resolve, reject }))
  }

  /** That this side knows the password; only the oldest cameras want to see it. */
  private proof(method: string, url: string): string {
    const [name, password] = this.login
    if (!/digest/i.test(this.challenge))
      return `Basic ${Buffer.from(`${name}:${password}`).toString('base64')}`
    const [realm, nonce] = ['realm', 'nonce'].map(
      (key) => new RegExp(`digest.*?${key}="(.*?)"`, 'i').exec(this.challenge)?.[1] ?? '',
    )
    const response = md5(`${md5(`${name}:${realm}:${password}`)}:${nonce}:${md5(`${method}:${url}`)}`)
    return `Digest username="${name}", realm="${realm}", nonce="${nonce}", uri="${url}", response="${response}"`
  }

  private read(data: Buffer): void {
    this.unread = Buffer.concat([this.unread, data])
    for (let length = -1; length; this.unread = this.unread.subarray(length)) {
      length = this.unread[0] === 0x24 ? this.takePacket() : this.takeReply()
    }
    if (this.unread.length > mostBytes) this.socket.destroy()
  }

  /** A packet begins with "$", the number of its channel and its length. Like the next, it tells how much it has taken. */
  private takePacket(): number {
    const end = this.unread.length < 4 ? Infinity : 4 + this.unread.readUInt16BE(2)
    if (this.unread.length < end) return 0
    this.take(this.unread.subarray(4, end))
    return end
  }

  private takeReply(): number {
    const headEnd = this.unread.indexOf('\r\n\r\n')
    if (headEnd < 0) return 0
    const head = this.unread.toString('utf8', 0, headEnd)
    const bodyStart = headEnd + 4
    const end = bodyStart + Number(/^content-length: *(\d+)/im.exec(head)?.[1] ?? 0)
    if (this.unread.length < end) return 0
    this.session ||= /^session: *([^;\s]+)/im.exec(head)?.[1] ?? ''
    // A camera may ask something too, and gets on without an answer.
    const status = Number(/^RTSP\/\S+ (\d+)/.exec(head)?.[1])
    if (status) this.waiting?.resolve({ status, head, body: this.unread.toString('utf8', bodyStart, end) })
    return end
  }
}

const md5 = (text: string) => createHash('md5').update(text).digest('hex')
