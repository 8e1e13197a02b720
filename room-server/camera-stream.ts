import { spawn, spawnSync } from 'node:child_process'
import { createInterface } from 'node:readline'
import { Refusal } from './refusal'

/** A camera that is silent for so long has gone; in ms. */
const patience = 10_000
/** Of the times that ffmpeg tells. */
const ticksPerSecond = 90_000

/** The moving picture of one camera, live or recorded. ffmpeg fetches it, since it knows the habits of all makers. */
export class CameraStream {
  /** Tells why nothing more comes, for whoever is watching. */
  readonly over: Promise<Refusal>
  private finish!: (why: Refusal) => void
  private isPlayable = false
  private saysGoodbye = false
  /** In seconds of a recording. */
  private reached?: number
  private end = Infinity

  /** A recording begins at a second of its own. */
  constructor(
    private readonly address: string,
    private readonly from = 0,
  ) {
    this.over = new Promise((resolve) => (this.finish = resolve))
  }

  /** Finds out what the camera sends. */
  async prepare(): Promise<void> {
    let format = ''
    const question = '-select_streams v:0 -show_entries stream=codec_name -of csv=p=0'
    const trouble = await this.read('ffprobe', question, 0, (line) => (format = line))
    if (!format) {
      this.finish(trouble ?? refused)
      throw await this.over
    }
    this.isPlayable = format === 'h264'
  }

  /** Sends the picture in packets of RTP to a UDP port, which `target` names with its host. */
  async play(target: string): Promise<void> {
    const format = this.isPlayable ? asItIs : converted
    const picture = `-nostdin -map v:0 ${format} -f rtp udp://${target}?${pace} ${signsOfLife}`
    const trouble = await this.read('ffmpeg', picture, this.from, (line) => {
      const time = /^0, *\d+, *(\d+)/.exec(line)?.[1]
      if (time) this.reached = this.from + Number(time) / ticksPerSecond
    })
    const hasPlayed = this.reached !== undefined
    // Not every camera says goodbye at the end of a recording, or tells how long that is.
    const isAtEnd = this.saysGoodbye || (hasPlayed ? this.reached! > this.end - 1 : this.from > 0)
    this.finish(isAtEnd ? ended : hasPlayed ? lost : (trouble ?? refused))
  }

  close(): void {
    this.finish(lost)
  }

  /** Lets a program read from the camera for as long as something comes. Resolves with what was wrong, if it knows. */
  private async read(program: string, options: string, from: number, take: (line: string) => void) {
    let trouble: Refusal | undefined
    const reader = spawn(program, `${input} ${options}`.split(' '))
    reader.on('error', () => (trouble = notInstalled))
    // Everybody on the machine can see a program's options, but not what it reads.
    reader.stdin.on('error', () => undefined).end(playlist(this.address, from))
    const silence = setTimeout(() => {
      trouble = silent
      reader.kill('SIGKILL')
    }, patience)
    createInterface(reader.stdout).on('line', (line) => {
      silence.refresh()
      take(line)
    })
    createInterface(reader.stderr).on('line', (line) => this.hear(line))
    void this.over.then(() => reader.kill())
    await new Promise((closed) => reader.on('close', closed))
    clearTimeout(silence)
    return trouble
  }

  /** Some things ffmpeg tells only in its log. */
  private hear(line: string): void {
    if (line.includes('Received BYE')) this.saysGoodbye = true
    const [, start, end] = /^a=range:\w+=(\S+)-(\S+)/.exec(line) ?? []
    // What is live has no length, or one of nothing.
    if (end) this.end = secondsOf(end) - secondsOf(start) || Infinity
  }
}

/** Without ffmpeg only the cameras are missing. */
export function tellWithoutFfmpeg(): void {
  if (spawnSync('ffmpeg', ['-version']).error)
    console.warn('No site camera can be watched: ffmpeg is missing. Install it: apt install ffmpeg')
}

const input = '-v debug -f concat -safe 0 -protocol_whitelist pipe,tcp,udp,rtp,rtsp -i pipe:0'

/** Names the camera to ffmpeg. The time limit, in µs, is for one that this process has left behind. */
const playlist = (address: string, from: number) => `ffconcat version 1.0
file ${quoted(address.replace(/^rtsp/i, 'rtsp'))}
option rtsp_transport tcp
option allowed_media_types video
option fpsprobesize 0
option timeout ${patience * 2000}
${from ? `inpoint ${from}` : ''}
`

/** Nothing in it ends its quotes or its line. */
const quoted = (text: string) => `'${text.replace(/\p{Cc}/gu, '').replaceAll("'", "'\\''")}'`

/** Before each whole picture stands what a decoder must know: some cameras tell it in their description only. */
const asItIs = '-c copy -bsf:v dump_extra=freq=keyframe'

/** What browsers don't play, in a form that all do, and of a size for phones. Not every camera tells its own frame rate. */
const converted =
  '-c libx264 -preset ultrafast -tune zerolatency -pix_fmt yuv420p -vf scale=-2:min(720\\,ih) -fps_mode vfr -r 15 ' +
  '-maxrate 2M -bufsize 2M -force_key_frames expr:gte(t,n_forced*2)'

/** A whole picture that came in one go would overflow the media server's buffer. */
const pace = 'pkt_size=1200&bitrate=20000000&burst_bits=100000&fifo_size=100000'

/** A line for each picture. ffmpeg ends when nobody reads them, so it doesn't outlive this process. */
const signsOfLife = '-map v:0 -c copy -flush_packets 1 -f framecrc pipe:1'

const refused = new Refusal('摄像头拒绝连接')
const silent = new Refusal('摄像头没有响应')
const notInstalled = new Refusal('未配置视频服务，无法播放')
/** With this code a phone takes up the recording from its start, when its user wants so. */
const ended = new Refusal('录像已播放完', 410)
/** To a phone this means that it may watch anew. */
export const lost = new Refusal('', 404)

/** A moment is told as hours, minutes and seconds of a recording, or as a date such as 20260420T083000Z. */
function secondsOf(moment: string): number {
  const date = moment.replace(/^(\d{4})(\d\d)(\d\dT\d\d)(\d\d)/, '$1-$2-$3:$4:')
  if (date !== moment) return Date.parse(date) / 1000
  return moment.split(':').reduce((sum, part) => sum * 60 + Number(part), 0)
}
