/*
 * Builds the app in two versions and a plain page, serves them, and prints times and sizes
 * measured in Chromium. The top-level code runs the measurements one after another on a shared
 * platform, server and browser, and those defined here open a context of their own each time, so
 * that no login or cache carries over. A clock usually starts at a tap or when an answer is let
 * go, and stops when the awaited element is drawn or found. The meetings over a narrow line come
 * last, with servers and browsers of their own.
 */
import { createHash } from 'node:crypto'
import { chromium, type Browser, type CDPSession, type Page } from '@playwright/test'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { build } from 'vite'
import { demoPassword, people } from '../server/blocks/persons/people'
import { createPlatform } from '../server'
import { projects } from '../server/blocks/projects/projects'
import { serveApp } from '../server/machinery/serve'
import { workflow } from '../server/machinery/workflow'
import { canNarrowLines, meetOverNarrowLine } from './bad-line'
import { firstVisit, keptFiles, type Fetching } from './first-visit'
import { line } from './slow-line'
import { uploadOverThinLine } from './thin-line'

/** Prints how quick and how light the app is, beside a plain page with the same controls. It judges nothing. */

const runs = 7
/**
 * The factor by which DevTools slows the processor for the page: work of 50 ms takes about 200.
 */
const slowdown = 4
const account = people.areaManager.account
/**
 * The plain page's form is filled with the MD5 hash instead of the password. Both logins must
 * succeed, since timesOf waits for a task row after either.
 */
const password = {
  app: demoPassword,
  plain: createHash('md5').update(demoPassword).digest('hex'),
}

/**
 * The same sources under another version name, for firstVisit to lay over the served build as an
 * update.
 */
const nextVersion = '.cache/bench/next'
await build({ logLevel: 'warn' })
await build({ logLevel: 'warn', define: { __APP_VERSION__: '"next"' }, build: { outDir: nextVersion } })
// The result lies in a folder of the app's build, so one server gives out both, and the relative
// base lets its files load from there. Vite empties a folder outside its root only when told to.
await build({
  configFile: false,
  logLevel: 'warn',
  root: 'bench/plain',
  base: './',
  plugins: [vue(), components({ dirs: [], dts: false, resolvers: [VantResolver()] })],
  build: { outDir: '../../.cache/app/plain', emptyOutDir: true },
})
/**
 * Runs in this process, so the measurements can replace an answer with once or keep it back with
 * hold.
 */
const platform = await createPlatform()
const { url, close } = await serveApp(platform, { port: 0, compress: true })
const browser = await chromium.launch({ executablePath: process.env.CHROMIUM })

const kilobytes = (bytes: number) => `${Math.round(bytes / 1024)} KB`
const seconds = (time: number) => `${time.toFixed(1)} s`
/** The best run is the one that other work on the machine disturbed least. */
const best = (times: number[]) => Math.min(...times)

console.log(
  `bytes before the login page         ${kilobytes(await bytesBeforeLogin(browser))}  (aim: 130 KB)`,
)
const app = await timesOf('app', '/')
const plain = await timesOf('plain', '/plain/index.html')
compare('start to login page', app.start, plain.start)
compare('tap on 登录 to first inbox row', app.login, plain.login)
const { sync, search } = await timesOfProjects(browser)
console.log(`${projects.length} projects kept on the phone        ${sync} ms after the answer  (aim: 700)`)
console.log(`search among them                   ${search} ms`)
console.log(`camera's address to first picture   ${await timeToPicture(browser)} ms  (aim: 1000)`)
console.log(
  `a task's record on screen           ${await timeToTask(browser)} ms after the answer  (aim: 200)`,
)
const form = await timesOfLongForm(browser)
console.log(`a form of 60 items on screen        ${form.shown} ms after the answer  (aim: 300)`)
console.log(`a tap and a letter in it            ${form.tap} ms, ${form.letter} ms  (aim: 50)`)
/**
 * The unpacked size, as it lies on the phone; firstVisit reckons with the packed one, as it
 * crosses the line.
 */
const kept = keptFiles('.cache/app').reduce((sum, { bytes }) => sum + bytes, 0)
console.log(`kept for use without a signal       ${kilobytes(kept)}  (aim: 4096 KB)`)
const left = await leftByFiftyPages(browser)
console.log(
  `left behind by 50 pages             ${left.nodes} nodes, ${left.listeners} listeners, ${kilobytes(left.heap)} of heap  (aim: no nodes and no listeners left)`,
)
const visit = await firstVisit(browser, platform, '.cache/app', nextVersion)
console.log(`on a line of ${line.roundTrip} ms and ${kilobytes(line.bytesPerSecond)} a second:`)
console.log(`  first visit to login page         ${seconds(visit.login)}`)
console.log(`  tap on 登录 to first inbox row      ${seconds(visit.inbox)}`)
compareWithBytes('works without a signal after', visit.offline)
compareWithBytes('an update is there after', visit.update)
const video = await uploadOverThinLine(browser, platform)
console.log(
  `a video of 1 MB over 50 kbit/s up   ${seconds(video.took)}, its bytes need ${seconds(video.needed)}; the mask says ${video.halfway} halfway`,
)
await browser.close()
await close()
if (canNarrowLines) await showMeetings()
else console.log('a meeting over a narrow line        left out: it needs Janus, tc and root')
// Ends the process even if a timer or a socket is still open.
process.exit(0)

async function showMeetings(): Promise<void> {
  const site = await meetOverNarrowLine('up', 400)
  console.log(
    `a site with 400 kbit/s up is seen   ${site.width} pixels wide, ${site.picturesPerSecond} a second  (aim: 480 and 10)`,
  )
  const edge = await meetOverNarrowLine('up', 100, 60)
  console.log(
    `with 100 kbit/s up for a minute     ${edge.exits} times gone, ${edge.picturesPerSecond.toFixed(1)} pictures a second  (aim: never and 5)`,
  )
  const { longestSilence } = await meetOverNarrowLine('up', 64, 60)
  console.log(`with 64 kbit/s up for a minute      ${seconds(longestSilence)} without sound  (aim: below 2)`)
  // The picture rate is that of the worst of the five, while the pieces of sound are those of all
  // five together.
  const five = await meetOverNarrowLine('down', 1200)
  const lost = `${five.soundPacketsLost} of ${five.soundPackets} pieces of sound lost`
  console.log(
    `five others over 1.2 Mbit/s down    ${five.picturesPerSecond} pictures a second, ${lost}  (aim: 10 and none)`,
  )
}

/**
 * A start of 900 ms beside 750 ms for the plain page prints 1.20.
 */
function compare(name: string, ours: number, theirs: number): void {
  const ratio = (ours / theirs).toFixed(2)
  console.log(`${name.padEnd(30)} ${ours} ms, plain page ${theirs} ms: ${ratio} times  (aim: 1.2)`)
}

/**
 * Compares with the time that the packed bytes alone take on the line. 614,400 bytes at 102,400 a
 * second need 6 s, so 12 s print as 2.00.
 */
function compareWithBytes(name: string, { files, took, needed }: Fetching): void {
  const ratio = (took / needed).toFixed(2)
  console.log(
    `  ${name.padEnd(33)} ${seconds(took)}, ${files} files whose bytes need ${seconds(needed)}: ${ratio} times  (aim: 2.5)`,
  )
}

/**
 * An empty context starts logged out and without a cache. Service workers are blocked, as they
 * could answer requests themselves and load files in the background. Closing the context also ends
 * the DevTools session.
 */
async function open(from: Browser): Promise<{ page: Page; devtools: CDPSession }> {
  const context = await from.newContext({ viewport: { width: 390, height: 844 }, serviceWorkers: 'block' })
  const page = await context.newPage()
  return { page, devtools: await context.newCDPSession(page) }
}

/**
 * Returns right after the tap, so the caller has to wait for something on the page it asked for.
 */
async function logIn(page: Page, route: string): Promise<void> {
  await page.goto(`${url}/#/${route}`)
  await page.getByPlaceholder('请输入用户').fill(account)
  await page.getByPlaceholder('请输入密码').fill(demoPassword)
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

async function bytesBeforeLogin(from: Browser): Promise<number> {
  const { page, devtools } = await open(from)
  let bytes = 0
  // Comes before the visit, since DevTools reports requests only from here on.
  await devtools.send('Network.enable')
  // A data: address carries its content within another file, whose bytes are counted already. The
  // finishing event has no address, so the ids are remembered from the start of the request.
  const inlined = new Set<string>()
  devtools.on('Network.requestWillBeSent', ({ requestId, request }) => {
    if (request.url.startsWith('data:')) inlined.add(requestId)
  })
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    // The length as it came over the network, so compressed files count with their compressed
    // size.
    if (!inlined.has(requestId)) bytes += encodedDataLength
  })
  await page.goto(url)
  await page.getByPlaceholder('请输入用户').waitFor()
  // The input can stand while other files are still loading; this waits until the network has been
  // quiet for half a second.
  await page.waitForLoadState('networkidle')
  await page.context().close()
  return bytes
}

/**
 * Visits the page anew for each run. The best start and the best login are picked separately and
 * may come from different runs.
 */
async function timesOf(kind: 'app' | 'plain', path: string): Promise<{ start: number; login: number }> {
  const start: number[] = []
  const login: number[] = []
  for (let run = 0; run < runs; run++) {
    const { page, devtools } = await open(browser)
    // Both this and the script must be set before the visit, or the start would run at full speed
    // and its first elements would go unnoticed.
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    await page.addInitScript(noteTimes)
    await page.goto(url + path)
    await page.getByPlaceholder('请输入用户').fill(account)
    await page.getByPlaceholder('请输入密码').fill(password[kind])
    // Nobody types quicker.
    await page.waitForTimeout(1500)
    await page.getByRole('button', { name: '登录', exact: true }).click()
    await page.getByRole('button', { name: '办理' }).first().waitFor()
    const times = await page.evaluate(() => (window as unknown as { times: Times }).times)
    // The page's clock starts with the navigation, so the login time is a duration already. The
    // row needs the tap taken off: 5650 less 5200 gives 450 ms.
    start.push(Math.round(times.login))
    login.push(Math.round(times.row - times.tap))
    await page.context().close()
  }
  return { start: best(start), login: best(login) }
}

/**
 * Milliseconds on the page's own clock. 0 means not yet noted, which the ||= in noteTimes relies
 * on.
 */
interface Times {
  login: number
  tap: number
  row: number
}

/** Runs in the page, from its first moment: notes when the login is drawn, when it is tapped, and when a row is drawn. */
function noteTimes(): void {
  const times: Times = { login: 0, tap: 0, row: 0 }
  // Kept on window, where timesOf reads it from outside once the row is there.
  Object.assign(window, { times })
  // The capture phase comes before the page's own handlers, so their work counts as part of the
  // wait. Only the first click is kept.
  addEventListener('click', () => (times.tap ||= performance.now()), { capture: true })
  new MutationObserver(() => {
    const seen = document.querySelector('article button')
      ? 'row'
      : document.querySelector('input')
        ? 'login'
        : 'tap'
    // Here tap stands for neither a row nor an input, so there is nothing to note. A stage that
    // has its time is passed over as well.
    if (times[seen] || seen === 'tap') return
    // A timer set in a frame callback runs after that frame, so styling and layout are included.
    // Several may be under way at once, and the earliest wins.
    requestAnimationFrame(() => setTimeout(() => (times[seen] ||= performance.now())))
  }).observe(document, { childList: true, subtree: true })
}

async function timesOfProjects(from: Browser): Promise<{ sync: number; search: number }> {
  const { page, devtools } = await open(from)
  await logIn(page, 'pages/my/home')
  await page.getByLabel('同步项目信息').click()
  // Nobody picks a region quicker.
  await page.waitForTimeout(1000)
  // Slowed only now, since login and choice of region are not measured.
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  // The next answer holds all projects, so the total that is waited for below is known beforehand.
  platform.once('project/project/mobilelist', () => Response.json({ code: 200, data: projects }))
  // Listening starts before the tap, or a quick answer could slip by.
  const answer = page.waitForResponse(/mobilelist/)
  await page.locator('.pick-sheet:visible').getByText('确认').click()
  // The clock starts when the whole body has arrived, which leaves out the transfer.
  await (await answer).finished()
  let started = Date.now()
  await page.getByText(`同步后项目合计${projects.length}个`).waitFor()
  const sync = Date.now() - started

  await page.locator('main:visible').getByText('选择项目').click()
  await page.getByRole('radio').first().waitFor()
  // A search that goes through the list from the front passes all the others before this one.
  const { projectCode } = projects[projects.length - 1]
  started = Date.now()
  await page.getByPlaceholder('请输入项目名称或项目编码').fill(projectCode)
  await page.getByText(projectCode).waitFor()
  const search = Date.now() - started
  await page.context().close()
  return { sync, search }
}

async function timeToPicture(from: Browser): Promise<number> {
  const { page, devtools } = await open(from)
  await logIn(page, 'pages/apps/monitorList')
  await page.getByText('PMS编码').first().waitFor()
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    // The answer is held until the video element stands and its callback is asked for; the clock
    // then starts at the release.
    const letGo = platform.hold('video-monitor/projectunitdevice/getPreviewURLs')
    await page.locator('main:visible .list-card button').first().click()
    const video = await page.waitForSelector('video')
    // Not awaited here, as no picture comes before the release. Page and bench run on one machine,
    // so their Date.now() can be compared.
    const picture = video.evaluate(
      (player) => new Promise<number>((shown) => player.requestVideoFrameCallback(() => shown(Date.now()))),
    )
    const started = Date.now()
    letGo()
    times.push((await picture) - started)
    await page.getByRole('button', { name: '返回上级' }).click()
  }
  await page.context().close()
  return best(times)
}

/** The review of a plan, which has the longest record of the tasks. */
async function timeToTask(from: Browser): Promise<number> {
  const { page, devtools } = await open(from)
  const { process } = workflow(platform)
    .open(people.areaManager.id)
    .find((task) => task.process.flow.key === 'DailyWorkPlan')!
  await logIn(page, 'pages/task/home')
  await page.getByPlaceholder('请输入项目名称搜索').fill(process.project.name)
  await page.getByRole('button', { name: process.project.name }).click()
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  const times: number[] = []
  for (let run = 0; run < runs; run++) {
    const letGo = platform.hold(process.flow.detail)
    await page.locator('main:visible .list-card', { hasText: process.flow.categoryName }).first().click()
    await page.getByAltText('流程图').waitFor()
    await page.waitForTimeout(500)
    const drawn = page.evaluate(timeWhenDrawn, '.read-row')
    // Gives the page time to set up its observer, which sees only changes that come after it.
    await page.waitForTimeout(100)
    const started = Date.now()
    letGo()
    times.push((await drawn) - started)
    await page.goBack()
  }
  await page.context().close()
  return best(times)
}

/** The handover acceptance on site, with its template repeated to sixty items. */
async function timesOfLongForm(from: Browser): Promise<{ shown: number; tap: number; letter: number }> {
  const { page, devtools } = await open(from)
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 26.1, longitude: 104.2 })
  let answered = 0
  await page.route(/checkDimensList/, async (route) => {
    const { data } = (await (await route.fetch()).json()) as { data: object[] }
    // Repeats the template with fresh ids, so that no two items share one. With a template of 25,
    // place 26 takes the content of place 1 and the id 27.
    const items = Array.from({ length: 60 }, (_, id) => ({ ...data[id % data.length], id: String(id + 1) }))
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    await page.waitForTimeout(500)
    // Read only after the form is drawn, and by then the answer has been given. Fetching the
    // template and the pause before are left out.
    answered = Date.now()
    await route.fulfill({ json: { code: 200, data: items } })
  })
  await logIn(page, 'pages/apps/jsgl/videodimensioncheck/js_video_dimens_list')
  await page.getByRole('article').filter({ hasText: projects[0].name }).first().click()
  // Watches from before the tap, so that the first drawing cannot be missed.
  const drawn = page.evaluate(timeWhenDrawn, '[role=group] [role=radio]')
  await page.getByRole('button', { name: '确定' }).click()
  const shown = (await drawn) - answered
  // Late work from drawing the sixty items would otherwise count towards the first taps.
  await page.waitForTimeout(3000)
  const tap = await page.locator('[role=group] [role=radio]').evaluateAll(timesOfEntries)
  const letter = await page.locator('main:visible textarea:not([readonly])').evaluateAll(timesOfEntries)
  await page.context().close()
  return { shown, tap: best(tap), letter: best(letter) }
}

/** Runs in the page: taps the first of these controls or types into them, and waits until each is drawn. */
async function timesOfEntries(controls: (HTMLElement | SVGElement)[]): Promise<number[]> {
  const times: number[] = []
  // The number stands here by itself, because the page does not know the constants of this module.
  for (const control of controls.slice(0, 7)) {
    const started = performance.now()
    // Setting a value from a script fires no event, so the input event is sent by hand. It
    // bubbles, for listeners further up.
    if (control instanceof HTMLTextAreaElement) control.value += '好'
    control.dispatchEvent(
      new Event(control instanceof HTMLTextAreaElement ? 'input' : 'click', { bubbles: true }),
    )
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    times.push(Math.round(performance.now() - started))
  }
  return times
}

/** Runs in the page. */
function timeWhenDrawn(selector: string): Promise<number> {
  // Looks only when something changes: an element that stands already is not noticed until the
  // next change. Later calls of drawn have no effect, as a promise settles once.
  return new Promise((drawn) => {
    new MutationObserver(() => {
      if (document.querySelector(selector)) requestAnimationFrame(() => setTimeout(() => drawn(Date.now())))
    }).observe(document.body, { childList: true, subtree: true })
  })
}

async function leftByFiftyPages(from: Browser): Promise<{ nodes: number; listeners: number; heap: number }> {
  const { page, devtools } = await open(from)
  await logIn(page, 'pages/task/home')
  await page.getByRole('button', { name: '办理' }).first().waitFor()
  const heldAfterFifty = async () => {
    await openAndClose(page, 50)
    // The last page's toasts and transitions end.
    await page.waitForTimeout(2500)
    // Pages that are let go but not yet collected would count as left behind.
    await devtools.send('HeapProfiler.collectGarbage')
    // The nodes and listeners come from the first answer, the used heap from the second.
    return {
      ...(await devtools.send('Memory.getDOMCounters')),
      ...(await devtools.send('Runtime.getHeapUsage')),
    }
  }
  // The first round loads the code of the pages; only what the second one leaves behind is growth.
  const before = await heldAfterFifty()
  const after = await heldAfterFifty()
  await page.context().close()
  // Growth over the second round alone; it can be negative when the first round left something
  // that has gone since.
  return {
    nodes: after.nodes - before.nodes,
    listeners: after.jsEventListeners - before.jsEventListeners,
    heap: after.usedSize - before.usedSize,
  }
}

/**
 * Takes the routes in turn: of 50 rounds the first two routes get 13 each, the other two 12.
 */
async function openAndClose(page: Page, times: number): Promise<void> {
  const routes = [
    'pages/task/projecttasklist',
    'pages/task/donetasklist',
    'pages/my/changepass',
    'pages/my/help',
  ]
  for (let round = 0; round < times; round++) {
    const route = routes[round % routes.length]
    // A new hash changes the route without loading the document again, so whatever a page leaves
    // behind piles up.
    await page.evaluate((hash) => (location.hash = hash), `#/${route}`)
    await page.locator(`main[data-route="${route}"] header`).waitFor()
    await page.goBack()
    // The next round starts only when the page is out of the document, so none is counted while
    // leaving.
    await page.locator(`main[data-route="${route}"]`).waitFor({ state: 'detached' })
  }
}
