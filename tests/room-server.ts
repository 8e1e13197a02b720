import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import type { App } from './app'

/** The room server as a process of its own, apart from the platform. */
export class RoomServer {
  address = ''
  /** All that it has written. */
  log = ''
  private process?: ChildProcess

  private constructor(private readonly options: string[]) {}

  static async start(url: string, ...options: string[]): Promise<RoomServer> {
    const server = new RoomServer([`--api-root=${url}/api/`, ...options])
    await server.startAgain()
    return server
  }

  /** At the same address, knowing nothing of what was there. */
  async startAgain(): Promise<void> {
    const port = this.address && new URL(this.address).port
    const command = ['--import=tsx', 'room-server/start.ts', ...this.options, `--port=${port || 0}`]
    const { stdout, stderr } = (this.process = spawn(process.execPath, command))
    for (const output of [stdout, stderr]) output.on('data', (text) => (this.log += text))
    const [line] = await once(stdout, 'data')
    this.address = /http\S+/.exec(line)![0]
  }

  async stop(signal?: 'SIGKILL'): Promise<void> {
    const ended = once(this.process!, 'exit')
    this.process!.kill(signal)
    await ended
  }

  /** As if the app were built with this address: the browser talks to another origin. */
  async serve(...apps: App[]): Promise<void> {
    for (const { page } of apps) {
      await page.addInitScript((address) => {
        const usual = fetch
        window.fetch = (to, init) => usual(String(to).replace(/.*\/videoroom\//, address), init)
      }, this.address)
    }
  }
}
