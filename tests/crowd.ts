import type { Browser, BrowserContext, Page } from '@playwright/test'
import { build, type Rolldown } from 'vite'
import type { Room } from '../src/platform/video-room/room'
import type { Entry } from '../src/platform/video-room/signalling'
import type { Person } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { runningMeeting } from './in-meeting'

declare const videoRoom: { Room: typeof Room }

/** A browser asks one server no more than six questions at a time, and each of them always has one for news. */
const perPage = 3

/** Lets people into the running meeting without the app around them, so that a test can have many. */
export class Crowd {
  private readonly contexts: BrowserContext[] = []

  private constructor(
    private readonly browser: Browser,
    private readonly script: string,
    private readonly prepare: () => void,
  ) {}

  /** Each of their pages is prepared by this function; as a rule they have small cameras. */
  static async gather(browser: Browser, prepare = takeSmallPictures): Promise<Crowd> {
    const built = await build({
      configFile: false,
      logLevel: 'warn',
      define: { 'process.env.NODE_ENV': '"production"' },
      build: {
        write: false,
        lib: { entry: 'src/platform/video-room/room.ts', formats: ['iife'], name: 'videoRoom' },
      },
    })
    const [{ output }] = built as Rolldown.RolldownOutput[]
    return new Crowd(browser, output[0].code, prepare)
  }

  async enter(url: string, platform: Platform, people: Person[]): Promise<void> {
    const entries = people.map(({ id, account }) => ({
      ...runningMeeting(platform),
      userId: account,
      token: platform.issueToken(id),
    }))
    while (entries.length) {
      const context = await this.browser.newContext()
      this.contexts.push(context)
      const page = await context.newPage()
      await page.goto(`${url}/static/videoonline/stop.png`)
      await page.evaluate(this.prepare)
      await page.addScriptTag({ content: this.script })
      await page.evaluate(enter, {
        server: `${url}/api/videoroom/`,
        entries: entries.splice(0, perPage),
      })
    }
  }

  get pages(): Page[] {
    return this.contexts.flatMap((context) => context.pages())
  }

  async disperse(): Promise<void> {
    await Promise.all(this.contexts.map((context) => context.close()))
  }
}

/** Runs in the page, like the next one. */
function takeSmallPictures(): void {
  const devices = navigator.mediaDevices
  const open = devices.getUserMedia.bind(devices)
  devices.getUserMedia = (wanted) =>
    open({ ...wanted, video: wanted?.video && { width: 160, height: 120, frameRate: 5 } })
}

function enter({ server, entries }: { server: string; entries: Entry[] }): void {
  const service = { server, iceServers: [] }
  const rooms = entries.map(
    (entry) =>
      new videoRoom.Room(
        service,
        () => entry,
        () => undefined,
      ),
  )
  for (const room of rooms) void room.joinRoom()
  // For whoever wants to know what they see.
  Object.assign(window, { rooms })
}
