import type { Page } from '@playwright/test'
import { build, type Rolldown } from 'vite'
import type { Room } from '../src/platform/video-room/room'
import type { Entry } from '../src/platform/video-room/signalling'
import type { Person } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { runningMeeting } from './in-meeting'

declare const videoRoom: { Room: typeof Room }

/** Puts people into the running meeting from one page, without the app around them: so a test can have many. */
export async function fillRoom(page: Page, url: string, platform: Platform, crowd: Person[]): Promise<void> {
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
  await page.goto(url)
  await page.addScriptTag({ content: output[0].code })
  const entries = crowd.map(({ id, account }) => ({
    ...runningMeeting(platform),
    userId: account,
    token: platform.issueToken(id),
  }))
  await page.evaluate(enter, { server: `${url}/api/videoroom/`, entries })
}

/** Runs in the page. */
function enter({ server, entries }: { server: string; entries: Entry[] }): void {
  const devices = navigator.mediaDevices
  const open = devices.getUserMedia.bind(devices)
  devices.getUserMedia = (wanted) =>
    open({ ...wanted, video: wanted?.video && { width: 160, height: 120, frameRate: 5 } })
  for (const entry of entries) {
    const room = new videoRoom.Room({ server, iceServers: [] }, () => entry, () => undefined)
    void room.joinRoom()
  }
}
