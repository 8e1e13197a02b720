/*
 * Times the upload of a video from a phone-sized page through a proxy that slows only the sending.
 * App logs in, takes the video and sends it; the mask is read at half the time the bytes need, and
 * the task page shows the end.
 */
import { readFileSync } from 'node:fs'
import type { Browser } from '@playwright/test'
import { people } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { serveApp } from '../server/machinery/serve'
import { App } from '../tests/app'
import { overSlowLine } from './slow-line'

const megabyte = 1_000_000
const kilobits = 50

/** How a video of 1 MB goes up over 50 kbit/s: when it has arrived, and what the mask said halfway; times in seconds. */
export async function uploadOverThinLine(browser: Browser, platform: Platform) {
  const server = await serveApp(platform, { port: 0 })
  // From bits to bytes: 50 kbit/s are 6250 bytes a second, so the megabyte needs 160 s.
  const up = (kilobits * 1000) / 8
  const proxy = await overSlowLine(server.url, { down: Infinity, up })
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, serviceWorkers: 'block' })
  // It stays as large as it is.
  await page.addInitScript(() => Reflect.deleteProperty(window, 'VideoEncoder'))
  const app = new App(page, proxy.url)
  await app.logIn(people.worker, 'pages/apps/connection')
  const film = readFileSync('server/blocks/media/samples/site.mp4')
  // Zeros after the sample bring it to exactly a megabyte; a sample larger than that would make
  // alloc throw.
  const buffer = Buffer.concat([film, Buffer.alloc(megabyte - film.length)])
  await app.capture({ name: 'video.mp4', mimeType: 'video/mp4', buffer }, () => app.tap('添加视频'))
  await app.shown.getByPlaceholder('视频描述').fill('基础浇筑过程')
  const needed = megabyte / up
  const started = Date.now()
  await app.tap('上传')
  await page.waitForTimeout((needed * 1000) / 2)
  const halfway = /\d+%/.exec(await app.mask.innerText())?.[0]
  // Half the time has passed already, so this gives up after about 240 s in all.
  await app.on('pages/task/home').waitFor({ timeout: needed * 1000 })
  const took = (Date.now() - started) / 1000
  await page.close()
  proxy.close()
  await server.close()
  return { took, needed, halfway }
}
