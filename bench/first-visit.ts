import { cpSync, readFileSync, rmSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import type { Browser } from '@playwright/test'
import { demoPassword, people } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { serveApp } from '../server/machinery/serve'
import { line, overSlowLine } from './slow-line'

/** The files that a build keeps on the phone, each with what tells its versions apart, and their bytes. */
export function keptFiles(root: string): { version: string; bytes: number; packed: number }[] {
  const entries = readFileSync(`${root}/sw.js`, 'utf8').matchAll(/"revision":[^,]+,"url":"([^"]+)"/g)
  return [...new Map([...entries].map(([version, file]) => [version, file]))].map(([version, file]) => {
    const content = readFileSync(`${root}/${file}`)
    return { version, bytes: content.length, packed: gzipSync(content).length }
  })
}

/** How long some files took, and how long their bytes alone need. */
export interface Fetching {
  files: number
  took: number
  needed: number
}

/** A first visit over the slow line and an update from the build in `root` to that in `next`; times in seconds. */
export async function firstVisit(browser: Browser, platform: Platform, root: string, next: string) {
  const served = '.cache/bench/served'
  rmSync(served, { recursive: true, force: true })
  cpSync(root, served, { recursive: true })
  const server = await serveApp(platform, { port: 0, compress: true, root: served })
  const proxy = await overSlowLine(server.url)
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  const since = (start: number) => (Date.now() - start) / 1000

  const opened = Date.now()
  await page.goto(proxy.url, { waitUntil: 'commit' })
  await page.waitForFunction(() => document.querySelector('input'))
  const login = since(opened)
  await page.getByPlaceholder('请输入用户').fill(people.areaManager.account)
  await page.getByPlaceholder('请输入密码').fill(demoPassword)
  // Nobody types both quicker on a first visit.
  await page.waitForTimeout(4000)
  const tapped = Date.now()
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await page.waitForFunction(() => document.querySelector('article button'))
  const inbox = since(tapped)
  await page.evaluate(() => navigator.serviceWorker.ready)
  const offline = since(opened)

  cpSync(next, served, { recursive: true })
  const deployed = Date.now()
  await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    await registration.update()
    while (!registration.waiting) await new Promise((waited) => setTimeout(waited, 50))
  })
  const update = since(deployed)
  await page.close()
  proxy.close()
  await server.close()

  const kept = keptFiles(root)
  const changed = keptFiles(next).filter((file) => !kept.some(({ version }) => version === file.version))
  const fetching = (files: typeof kept, took: number): Fetching => ({
    files: files.length,
    took,
    needed: files.reduce((sum, { packed }) => sum + packed, 0) / line.bytesPerSecond,
  })
  return { login, inbox, offline: fetching(kept, offline), update: fetching(changed, update) }
}
