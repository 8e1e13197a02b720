/*
 * Serves each test a copy of the built app and lets the test swap that copy for a build marked
 * 99.0.0 while windows are open. The release is built once per worker, url copies and serves the
 * current build, and deploy exchanges the files under the running server. Separately, announce
 * makes the platform name the new version, and expectNewVersion checks that the app has arrived
 * there. The last group adds the service worker, which keeps files on the phone and so changes
 * when a new version can take over.
 */
import { cpSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { build } from 'vite'
import { projects } from '../server/blocks/projects/projects'
import { version } from '../server/features/session/login'
import { serveApp } from '../server/machinery/serve'
import type { Platform } from '../server/machinery/platform'
import { test as base, expect, people, type App } from './app'
import { photo } from './files'

/** The app is served from a folder of its own, into which a test deploys version 99.0.0 as real users get it. */
const test = base.extend<{ deploy: () => void }, { release: string }>({
  release: [
    async ({}, use) => {
      const outDir = mkdtempSync(`${tmpdir()}/release-`)
      // A release in all but its settings, which would be the operator's.
      const define = { __APP_VERSION__: '"99.0.0"', 'import.meta.env.MODE': '"release"' }
      // The defined values are put into the code as expressions, hence the inner quotes. The
      // folder lies outside the project, where Vite wants to be told explicitly that it may empty
      // it.
      await build({ logLevel: 'error', define, build: { outDir, emptyOutDir: true } })
      await use(outDir)
      rmSync(outDir, { recursive: true })
    },
    { scope: 'worker', timeout: 120_000 },
  ],
  // Port 0 lets the system choose a free port, so tests running side by side don't collide.
  url: async ({ platform }, use, testInfo) => {
    const root = testInfo.outputPath('served')
    cpSync('.cache/app', root, { recursive: true })
    const { url, close } = await serveApp(platform, { port: 0, root })
    await use(url)
    await close()
  },
  deploy: async ({ release }, use, testInfo) => {
    // The test gets a function, to choose the moment itself. The old folder is removed first:
    // copying over it would leave the old files in place, and an open window would go on finding
    // them.
    await use(() => {
      rmSync(testInfo.outputPath('served'), { recursive: true })
      cpSync(release, testInfo.outputPath('served'), { recursive: true })
    })
  },
})

// One build serves all of them.
test.describe.configure({ mode: 'default', timeout: 90_000 })
// An Android phone, which the first test contradicts with platform=ios in the address.
test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 10) Chrome/120.0 Mobile' })

function announce(platform: Platform) {
  const data = { version: '99.0.0', updateContent: '修复已知问题', showUpdate: '1', url: '/packages/app.apk' }
  platform.onOpen('GET', 'api/appversion/updateapp', () => data)
}

/** A page whose code is fetched only when it is opened. */
const chart = 'pages/home/report'
const updating = { timeout: 60_000 }

/**
 * Needs announce to have been called, as the toast compares the app with the version the platform
 * names. The login comes next because an update ends on the login page.
 */
async function expectNewVersion(app: App) {
  await expect(app.toast('当前为最新版本')).toBeVisible(updating)
  await app.enter(people.worker)
  await app.tab('我的').click()
  await expect(app.shown).toContainText('当前版本99.0.0')
}

test('for real users the address sets neither the time, nor the version, nor the kind of phone', async ({
  app,
  deploy,
  platform,
}) => {
  deploy()
  await app.start(`?version=${version}&platform=ios`)
  await app.dialog.getByRole('button', { name: '暂不更新' }).click()
  await app.enter()
  await expect(app.toast('当前手机版本为(99.0.0)')).toBeVisible()

  announce(platform)
  await app.logIn(people.worker, 'pages/apps/photo', '?now=2020-01-01T08:00')
  // Any year of this century passes unless it starts with 2020: 2026 does, while the 2020-01-01
  // from the address has 20 after 20 and fails.
  await expect(app.shown).toContainText(/采集时间20(?!20)/)
})

test('a window whose files a deployment has removed says so, and starts the new version', async ({
  app,
  deploy,
  platform,
}) => {
  await app.logIn(people.worker)
  // The window must have finished loading its old code before the files go. The chart's code is
  // still unfetched then, so opening it asks for a file that is gone.
  await expect(app.shown.getByText('待办项目列表')).toBeVisible()
  deploy()
  announce(platform)
  await app.open(chart)
  // The offer is declined so that the page has to explain the failure by itself.
  await app.confirm('发现新版本', '取消')
  await expect(app.shown).toContainText('应用已有新版本')
  await app.tap('重新加载')
  await app.confirm('发现新版本', '立即更新')
  await expectNewVersion(app)
})

test('a new version leaves the large packages under their names, for the windows of the last one', ({
  release,
}) => {
  const packages = (root: string) =>
    readdirSync(`${root}/assets`).filter((name) => /^(database|encoder|sql)/.test(name))
  // The count comes first, since two empty lists would be equal too.
  expect(packages(release)).toHaveLength(3)
  expect(packages(release)).toEqual(packages('.cache/app'))
})

test('a photo from a window that can no longer open the database is in its form after the update', async ({
  app,
  page,
  deploy,
  platform,
}) => {
  const uploads = 'blade-resource/oss/endpoint/put-img-file'
  const soil = app.shown.getByRole('region', { name: '地基基础土质照片' })
  const openReport = async () => {
    await app.openProject(projects[0])
    await app.taskCard('基础旁站').click()
  }
  await app.logIn(people.supervisor)
  await openReport()
  await app.confirm('您已到达')
  deploy()
  announce(platform)
  // This package has the same name in both builds, so deploying alone would not take it from the
  // old window.
  await page.route('**/assets/database-*', (route) => route.fulfill({ status: 404 }))
  // Fails the first upload and no other, so the retry after the update can succeed.
  platform.once(uploads, () => new Response('', { status: 500 }))
  await app.tap('添加照片', soil)
  await app.capture(photo(), () => app.tap('相机', page.locator('body')))
  await expect.poll(() => platform.sent(uploads)).toHaveLength(1)
  await app.confirm('发现新版本', '立即更新')
  // Lifted before the form is opened again, because the new version needs the database to find the
  // photo.
  await page.unrouteAll()

  await app.enter(people.supervisor)
  await openReport()
  await app.confirm('开始计时', '继续计时')
  await app.tap('照片未上传，重新上传', soil)
  await expect(soil.locator('img')).toHaveAttribute('src', /upload/)
  // With its own time and place.
  const [before, after] = platform.sent(uploads).map(({ fields }) => fields)
  // Compares all fields of both uploads: a retry that stamped the photo anew would differ.
  expect(after).toEqual(before)
})

test('a page that did not arrive is asked for again, and where that fails too the app offers to restart', async ({
  app,
  page,
  context,
}) => {
  await app.logIn(people.worker)
  await expect(app.shown.getByText('待办项目列表')).toBeVisible()
  await context.setOffline(true)
  await app.open(chart)
  await expect(app.shown).toContainText('请检查网络后重试')

  // As an older browser does, which remembers the failure.
  await page.route(/assets\/pages-/, (route) => route.abort())
  // The line returns after the route is set, so the retry has no moment in which it could succeed.
  await context.setOffline(false)
  await app.tap('重新加载')
  // Declining the restart keeps the same window, which must then recover by asking once more.
  await app.confirm('应用没有加载完整', '取消')

  await page.unrouteAll()
  await app.tap('重新加载')
  await expect(app.shown).toContainText('统计月份')
})

test.describe('with the app kept on the phone', () => {
  test.use({ serviceWorkers: 'allow' })

  async function install(app: App) {
    await app.start()
    // Resolves once a worker is active, so a test that deploys afterwards starts with the old
    // version installed.
    await app.page.evaluate(() => navigator.serviceWorker.ready)
    await app.logIn(people.worker, 'pages/my/home')
  }

  test('the first visit works without a signal, also when the line broke while the files came', async ({
    app,
    page,
    context,
  }) => {
    // Set on the context, as a request made by the service worker belongs to no page.
    await context.route('**/avatar.png', (route) => route.abort(), { times: 1 })
    const broken = context.waitForEvent('requestfailed', (request) => request.url().endsWith('avatar.png'))
    await app.start()
    // Before the worker registers there is no registration either, so the check below means
    // something only after the failure.
    await broken
    await expect
      .poll(() => page.evaluate(async () => !(await navigator.serviceWorker.getRegistration())))
      .toBe(true)
    // Going offline and back raises the browser's online event without a reload, and the
    // installation must be taken up again from there.
    await context.setOffline(true)
    await context.setOffline(false)

    await app.enter(people.worker)
    await expect(app.shown.getByText('待办项目列表')).toBeVisible()
    // Files come from the worker only once it controls the page, so the line may not be cut
    // earlier.
    await page.waitForFunction(() => navigator.serviceWorker.controller)
    await context.setOffline(true)
    await app.open('pages/apps/photolist')
    await expect(app.shown.getByRole('button', { name: '采集', exact: true })).toBeVisible()
    await app.open(chart)
    await expect(app.shown).toContainText('统计月份')
  })

  test('the other addresses of its host are left to the platform', async ({ app, page, url }, testInfo) => {
    // Written after the app was built, so it is no part of what the worker keeps.
    writeFileSync(testInfo.outputPath('served/portal.html'), 'the platform')
    await install(app)
    await page.goto(`${url}/portal.html`)
    await expect(page.locator('body')).toHaveText('the platform')
    // The 404 is the server's own answer. A worker that replied with the app's start page would
    // give 200.
    expect((await page.goto(`${url}/admin/users`))?.status()).toBe(404)
  })

  test('a new version never interrupts work, and takes over on the login page', async ({
    app,
    page,
    deploy,
    platform,
  }) => {
    await install(app)
    deploy()
    announce(platform)
    // Looks for a new worker at once instead of at the next navigation. void drops the
    // registration, which the test doesn't need.
    await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()))
    // A worker that is installed but held back while the old one still serves the page shows up as
    // waiting.
    const waits = () => page.evaluate(async () => !!(await navigator.serviceWorker.ready).waiting)
    await expect.poll(waits, updating).toBe(true)
    await expect(app.shown).toContainText(`当前版本${version}`)
    await page.reload()
    await expectNewVersion(app)
  })

  test('"立即更新" takes a new version before it turns to the package', async ({
    app,
    page,
    deploy,
    platform,
  }) => {
    // Used twice: with the version merely announced it leads to the package, and after deploy to
    // the new files.
    const update = async () => {
      await app.shown.getByText('当前版本').click()
      await app.dialog.getByRole('button', { name: '立即更新' }).click()
    }
    await install(app)
    announce(platform)
    const download = page.waitForEvent('download')
    await update()
    expect((await download).url()).toContain('app.apk')
    await expect(app.dialog).toBeHidden()
    deploy()
    await update()
    await expectNewVersion(app)
  })
})
