import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type AddressInfo, type Socket } from 'node:net'

/** What the camera does, as its address names it. */
type Habit = 'live' | 'recording' | 'wordless' | 'h265' | 'refusing' | 'silent'

const password = 'top/secret'
const recordedPictures = 12

/** A site camera for those who know its password; it can do all that cameras do wrong. */
export class TestCamera {
  /** The connections on which it sends its pictures. */
  private readonly watching = new Map<Socket, NodeJS.Timeout>()
  private readonly server = createServer((socket) => this.serve(socket))

  static async start(): Promise<TestCamera> {
    const camera = new TestCamera()
    await once(camera.server.listen(0, '127.0.0.1'), 'listening')
    return camera
  }

  address(habit: Habit): string {
    const { port } = this.server.address() as AddressInfo
    return `rtsp://viewer:${encodeURIComponent(password)}@127.0.0.1:${port}/${habit}?channel=1`
  }

  get streams(): number {
    return this.watching.size
  }

  /** Its line breaks, and can be used again at once. */
  breakOff(): void {
    for (const socket of this.watching.keys()) socket.resetAndDestroy()
  }

  stop(): void {
    this.breakOff()
    this.server.close()
  }

  private serve(socket: Socket): void {
    socket.on('error', () => undefined)
    socket.on('close', () => {
      clearInterval(this.watching.get(socket))
      this.watching.delete(socket)
    })
    socket.on('data', (data) => {
      const question = data.toString()
      const [method, address] = question.split(' ')
      const habit = /\/(\w+)\?channel=1/.exec(address)?.[1] as Habit
      if (habit === 'silent') return
      const answer = knowsPassword(question, method, address) ? answerTo(method, habit) : demand
      const count = /^CSeq: (\d+)/m.exec(question)?.[1]
      socket.write(answer.replace('\n', `\nCSeq: ${count}\n`).replaceAll('\n', '\r\n'))
      if (method === 'PLAY') this.play(socket, habit)
    })
  }

  private play(socket: Socket, habit: Habit): void {
    let picture = 0
    let place = 0
    const next = () => {
      if (habit === 'recording' && picture === recordedPictures) return socket.write(framed(goodbye))
      if (habit === 'wordless' && picture === recordedPictures) return socket.end()
      for (const piece of picture % 6 ? [change] : wholePicture) {
        const head = Buffer.from([0x80, piece === wholePicture[0] ? 0x60 : 0xe0, ...Array<number>(10)])
        head.writeUInt16BE(place++, 2)
        head.writeUInt32BE(picture * 6000, 4)
        socket.write(framed(Buffer.concat([head, piece])))
      }
      picture++
    }
    this.watching.set(socket, setInterval(next, 20))
  }
}

/** Some pictures are whole, and go in two pieces; others tell what has changed. */
const wholePicture = [Buffer.from([0x7c, 0x85, 1]), Buffer.from([0x7c, 0x45, 2])]
const change = Buffer.from([0x41, 3])

const demand = `RTSP/1.0 401 Unauthorized
WWW-Authenticate: Digest realm="site", nonce="n1", stale="FALSE"
WWW-Authenticate: Basic realm="site"

`

function answerTo(method: string, habit: Habit): string {
  if (habit === 'refusing') return 'RTSP/1.0 404 Not Found\n\n'
  if (method !== 'DESCRIBE') return 'RTSP/1.0 200 OK\nSession: 8;timeout=60\n\n'
  const format = habit === 'h265' ? 'H265' : 'H264'
  const description = `v=0
a=range:npt=${habit === 'wordless' ? '0-0.8' : 'now-'}
m=audio 0 RTP/AVP 8
a=control:track2
m=video 0 RTP/AVP 96
a=rtpmap:96 ${format}/90000
a=fmtp:96 profile-level-id=640c15;packetization-mode=1;sprop-parameter-sets=Z2QMFawZGoHgjepuAhoCDwiEag==,aM48gA==
a=control:track1
`
  return `RTSP/1.0 200 OK\nContent-Length: ${description.replaceAll('\n', '\r\n').length}\n\n${description}`
}

function knowsPassword(question: string, method: string, address: string): boolean {
  const md5 = (text: string) => createHash('md5').update(text).digest('hex')
  const proof = md5(`${md5(`viewer:site:${password}`)}:n1:${md5(`${method}:${address}`)}`)
  return question.includes(`response="${proof}"`)
}

/** The camera's words in the midst of its pictures: a mark, a channel and a length stand before each packet. */
function framed(packet: Buffer): Buffer {
  const head = Buffer.from('$\0\0\0')
  head.writeUInt16BE(packet.length, 2)
  return Buffer.concat([head, packet])
}

const goodbye = Buffer.from([0x81, 203, 0, 1, 0, 0, 0, 7])
