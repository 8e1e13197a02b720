import { spawn, spawnSync, type ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createInterface } from 'node:readline'
import { expect } from './app'

/** The interpreter for which Debian installs its packages. */
const python = '/usr/bin/python3'

export const hasSiteCamera =
  spawnSync(python, ['-c', "import gi; gi.require_version('GstRtspServer', '1.0')"]).status === 0

export const cameraPassword = 'top-secret'

/** A camera on site: GStreamer's server sends the film of the stand-in over RTSP. */
export class SiteCamera {
  /** How many lines are open to it. */
  watching = 0
  private port = 0

  private constructor(
    private readonly process: ChildProcess,
    private readonly folder: string,
  ) {
    createInterface(process.stdout!).on('line', (line) => {
      if (this.port) this.watching = Number(line)
      else this.port = Number(line)
    })
  }

  /** `film` is where a film of so many seconds can be had. */
  static async start(film: (seconds: number) => string): Promise<SiteCamera> {
    const folder = mkdtempSync(join(tmpdir(), 'site-camera-'))
    for (const [name, seconds] of [['live', 600] as const, ['recording', recordedSeconds] as const]) {
      const response = await fetch(film(seconds))
      writeFileSync(join(folder, `${name}.mp4`), Buffer.from(await response.arrayBuffer()))
    }
    const server = spawn(python, ['tests/site-camera.py', folder], { stdio: ['pipe', 'pipe', 'ignore'] })
    const camera = new SiteCamera(server, folder)
    await expect.poll(() => camera.port, { timeout: 20_000 }).toBeTruthy()
    return camera
  }

  address(name: 'live' | 'recording'): string {
    return `rtsp://viewer:${cameraPassword}@127.0.0.1:${this.port}/${name}`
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

export const recordedSeconds = 8
