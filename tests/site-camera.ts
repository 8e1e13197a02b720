import { execFileSync, spawn, spawnSync, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { isInstalled } from './machine'

/** The interpreter for which Debian installs its packages. */
const python = '/usr/bin/python3'

export const hasSiteCamera =
  isInstalled('ffmpeg') &&
  spawnSync(python, ['-c', "import gi; gi.require_version('GstRtspServer', '1.0')"]).status === 0

export const cameraPassword = 'top-secret'

/** What the camera can show, and how ffmpeg makes it. */
const films = {
  live: again(150),
  recording: again(2),
  /** In H.265, with sound. */
  h265: '-f lavfi -i testsrc2=s=640x360:r=10:d=20 -f lavfi -i sine=d=20 -c:v libx265 -preset ultrafast -tag:v hvc1 -c:a aac',
  /** Whole pictures have some 200 KB. */
  large: '-f lavfi -i testsrc2=s=1920x1080:r=5:d=20,noise=alls=4 -preset ultrafast -g 10 -pix_fmt yuv420p',
}
export type Film = keyof typeof films

/** Four seconds, so many times. */
function again(times: number): string {
  return `-stream_loop ${times - 1} -i server/features/cameras/samples/site.mp4 -c copy`
}

/** A camera on site, as GStreamer's server plays it. */
export class SiteCamera {
  /** How many lines are open to it. */
  watching = 0

  private constructor(
    private readonly process: ChildProcess,
    private readonly folder: string,
    private readonly port: string,
  ) {}

  static async start(...shown: Film[]): Promise<SiteCamera> {
    const folder = mkdtempSync(join(tmpdir(), 'site-camera-'))
    for (const film of shown)
      execFileSync('ffmpeg', [...films[film].split(' '), join(folder, `${film}.mp4`)], { stdio: 'ignore' })
    const server = spawn(python, ['tests/site-camera.py', folder], { stdio: ['pipe', 'pipe', 'ignore'] })
    const lines = createInterface(server.stdout)
    const camera = new SiteCamera(server, folder, ...((await once(lines, 'line')) as [string]))
    lines.on('line', (line) => (camera.watching = Number(line)))
    return camera
  }

  address(film: Film): string {
    return `rtsp://viewer:${cameraPassword}@127.0.0.1:${this.port}/${film}`
  }

  /** Cuts all lines; they can be opened again at once. */
  cut(): void {
    this.process.stdin!.write('\n')
  }

  /** Shows nothing new, and goes on later. */
  freeze(frozen: boolean): void {
    this.process.kill(frozen ? 'SIGSTOP' : 'SIGCONT')
  }

  stop(): void {
    this.process.kill('SIGKILL')
    rmSync(this.folder, { recursive: true })
  }
}
