import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { MediaServer } from '../room-server/media-server'
import { mediaServerSecret } from '../room-server/secret'
import { mediaServers, rooms } from '../server/blocks/meeting-room/rooms'
import { meetingsOf } from '../server/blocks/meetings/meetings'
import { roomOf } from '../server/blocks/meetings/steps'
import { expect, test as base } from './app'
import { freePort, isInstalled } from './machine'

export const hasMediaServer = isInstalled('janus')

/** A media server of a test's own, with the settings of the project but for its port. */
export class TestMediaServer {
  private process?: ChildProcess

  private constructor(
    readonly url: string,
    private readonly folder: string,
  ) {}

  static async start(): Promise<TestMediaServer> {
    const port = await freePort()
    const folder = mkdtempSync(join(tmpdir(), 'media-server-'))
    mediaServerSecret()
    cpSync('room-server/janus', join(folder, 'room-server/janus'), { recursive: true })
    const transport = join(folder, 'room-server/janus/janus.transport.http.jcfg')
    writeFileSync(transport, readFileSync(transport, 'utf8').replace('8088', String(port)))
    const server = new TestMediaServer(`http://127.0.0.1:${port}/janus`, folder)
    await server.startAgain()
    return server
  }

  /** At the same address, knowing nothing of what was there. */
  async startAgain(): Promise<void> {
    this.process = spawn('janus', ['-F', 'room-server/janus'], { cwd: this.folder, stdio: 'ignore' })
    await expect(() => fetch(`${this.url}/info`)).toPass({ intervals: [50], timeout: 20_000 })
  }

  /** It takes requests, and answers none. */
  hang(): void {
    this.process!.kill('SIGSTOP')
  }

  async stop(): Promise<void> {
    const ended = once(this.process!, 'exit')
    this.process!.kill('SIGKILL')
    await ended
  }

  /** The number of those who send something to it. */
  async guests(): Promise<number> {
    const handle = await new MediaServer(this.url).attach('videoroom')
    const { data } = await handle.request({ request: 'listparticipants', room: 1 })
    handle.detach()
    return (data.participants as unknown[]).length
  }

  async remove(): Promise<void> {
    await this.stop()
    rmSync(this.folder, { recursive: true })
  }
}

/** Journeys whose platform sends live pictures through a media server. */
export const test = base.extend<{ mediaServer: TestMediaServer }>({
  mediaServer: async ({ platform }, use) => {
    const server = await TestMediaServer.start()
    platform.state(mediaServers).push(new MediaServer(server.url))
    await use(server)
    // Else the rooms would complain of its end.
    for (const meeting of meetingsOf(platform)) platform.state(rooms).close(roomOf(meeting))
    await server.remove()
  },
})
