import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer, type AddressInfo, type Socket } from 'node:net'

/** What a camera does, as its address names it. */
type Habit = 'live' | 'recording' | 'h265' | 'refusing' | 'silent'

const password = 'top/secret'
const recordedPictures = 30

/** A site camera over RTSP, which shows a short film to those who know its password. */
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
    let count = 0
    let place = 0
    const next = () => {
      if (habit === 'recording' && count === recordedPictures) return socket.write(framed(goodbye))
      const picture = pictures[count++ % pictures.length]
      const pieces = piecesOf(picture)
      // The time of the picture, so that its age can be told where it is seen.
      const time = (Date.now() * 90) % 2 ** 32
      for (const piece of pieces) {
        const head = Buffer.from([0x80, piece === pieces.at(-1) ? 0xe0 : 0x60, 0, 0, 0, 0, 0, 0, 0, 0, 0, 7])
        head.writeUInt16BE(place++ % 2 ** 16, 2)
        head.writeUInt32BE(time, 4)
        socket.write(framed(Buffer.concat([head, piece])))
      }
    }
    this.watching.set(socket, setInterval(next, 100))
  }
}

const demand = `RTSP/1.0 401 Unauthorized
WWW-Authenticate: Digest realm="site", nonce="n1", stale="FALSE"
WWW-Authenticate: Basic realm="site"

`

function answerTo(method: string, habit: Habit): string {
  if (habit === 'refusing') return 'RTSP/1.0 404 Not Found\n\n'
  if (method !== 'DESCRIBE') return 'RTSP/1.0 200 OK\nSession: 8;timeout=60\n\n'
  const format = habit === 'h265' ? 'H265' : 'H264'
  const description = `v=0
m=audio 0 RTP/AVP 8
a=control:track2
m=video 0 RTP/AVP 96
a=rtpmap:96 ${format}/90000
a=fmtp:96 profile-level-id=640c15;packetization-mode=1;sprop-parameter-sets=${decoderSettings}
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

/** A picture that is too large for a packet goes in pieces, which tell the first and the last of them. */
function piecesOf(picture: Buffer): Buffer[] {
  const most = 1100
  if (picture.length <= most) return [picture]
  const pieces: Buffer[] = []
  for (let at = 1; at < picture.length; at += most) {
    const place = (at === 1 ? 0x80 : 0) | (at + most >= picture.length ? 0x40 : 0)
    const head = Buffer.from([(picture[0] & 0xe0) | 28, place | (picture[0] & 0x1f)])
    pieces.push(Buffer.concat([head, picture.subarray(at, at + most)]))
  }
  return pieces
}

const film = readFileSync(new URL('../server/features/cameras/samples/site.mp4', import.meta.url))
/** What a decoder has to know of the film. */
const decoderSettings = 'Z2QMFawZGoHgjepuAhoCDwiEag==,aM48gA=='

/** The film is a row of boxes, some of which hold a row of pictures. */
const pictures = split(film, 0)
  .filter((box) => box.toString('latin1', 4, 8) === 'mdat')
  .flatMap((box) => split(box.subarray(8), 4))
  .map((picture) => picture.subarray(4))

/** Takes things apart that stand in a row, each behind its length, which leaves out so many bytes. */
function split(row: Buffer, uncounted: number): Buffer[] {
  const end = row.length && row.readUInt32BE(0) + uncounted
  return end ? [row.subarray(0, end), ...split(row.subarray(end), uncounted)] : []
}
