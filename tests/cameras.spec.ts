import { execSync } from 'node:child_process'
import { cameras } from '../server/features/cameras/paths'
import type { Platform } from '../server/machinery/platform'
import { expect, people, type App } from './app'
import { expectMoving } from './in-meeting'
import { hasMediaServer, test as base } from './media-server'
import { phoneWith } from './other-apps'
import { RoomServer } from './room-server'
import { cameraPassword, hasSiteCamera, SiteCamera, type Film } from './site-camera'

/** Journeys whose platform names a real camera, when they ask for one. */
const test = base.extend<{ films: Film[]; site: SiteCamera }>({
  films: [['live', 'recording'], { option: true }],
  site: async ({ films, platform, mediaServer }, use) => {
    void mediaServer
    const site = await SiteCamera.start(...films)
    platform.on('GET', `${api}getPreviewURLs`, () => site.address('live'))
    platform.on('GET', `${api}getPlaybackURLs`, () => site.address('recording'))
    await use(site)
    site.stop()
  },
})

const api = 'video-monitor/projectunitdevice/'
const list = 'pages/apps/monitorList'
const [camera, , older] = cameras

const button = (app: App, name: string) => app.shown.getByRole('button', { name })
const commands = (platform: Platform) =>
  platform.sent(`${api}operate_point`).map(({ fields }) => `${fields.action} ${fields.command}`)

async function openCamera(app: App, options = '', tab = '实时视频监控') {
  await app.logIn(people.areaManager, list, options)
  await app.tab(tab).click()
  await button(app, camera.name).click()
}

const expectMovingPicture = (app: App) => expectMoving(app.shown.locator('video'))

/** Whether the picture stands still for half a second. */
const isStill = (app: App) =>
  app.shown.locator('video').evaluate(async (video: HTMLVideoElement) => {
    const shown = () => video.getVideoPlaybackQuality().totalVideoFrames
    const before = shown()
    await new Promise((resolve) => setTimeout(resolve, 500))
    return shown() === before
  })

/** Counts no pictures of a live stream, as most iPhones do. */
const countNoPictures = (app: App) =>
  app.page.addInitScript(() => {
    HTMLVideoElement.prototype.getVideoPlaybackQuality = () =>
      ({ totalVideoFrames: 0, droppedVideoFrames: 0 }) as VideoPlaybackQuality
  })

test('an answer lands in the tab that asked, and the search serves both', async ({ app, platform }) => {
  const letGo = platform.hold(`${api}live-list`)
  await app.logIn(people.areaManager, list)
  await app.tab('视频历史回放').click()
  await app.shown.getByRole('searchbox').fill(cameras[15].projectCode)
  await expect(app.shown.locator('.list-card')).toHaveCount(1)
  const answered = app.page.waitForResponse(/live-list/)
  letGo()
  await answered
  await expect(app.shown.locator('.list-card')).toHaveText([/解绑时间：2026-04-25 17:00:00/])
  await app.tab('实时视频监控').click()
  await expect(app.toast('未检索到数据')).toBeVisible()
})

test('a live picture moves, is steered, and stops with its page', async ({ app, page, platform }) => {
  test.slow()
  await openCamera(app)
  await expectMovingPicture(app)
  expect(platform.sent(`${api}getPreviewURLs`).map(({ fields }) => fields)).toEqual([
    { cameraIndexCode: camera.deviceId, protocol: 'rtsp' },
  ])
  expect(await app.stored('cameraIndexCode')).toBeNull()

  await button(app, '放大').click()
  await expect.poll(() => commands(platform)).toEqual(['0 ZOOM_IN', '0 GOTO_PRESET'])
  await button(app, '全屏').click()
  await expect(app.shown.getByText('PMS编码：')).toBeHidden()
  await button(app, '向左').click()
  await button(app, '退出全屏').click()

  await app.open('pages/my/help')
  await expect(page.locator('video')).toHaveJSProperty('readyState', 0)
  await page.goBack()
  await expectMovingPicture(app)

  await button(app, '返回上级').click()
  await expect.poll(() => commands(platform).slice(2)).toEqual(['0 LEFT', '1 GOTO_PRESET'])

  await button(app, older.name).click()
  await expect(app.toast('V3摄像头只能在安卓手机或iPhone上播放')).toBeVisible()
})

test('a stream that can’t be had, fails or stalls says so, and is tried again', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  await page.clock.install()
  platform.once(`${api}getPreviewURLs`, () => Response.json({ code: 400, msg: '设备离线' }))
  platform.once('camera-film.mp4', () => new Response(null, { status: 404 }))
  await openCamera(app, '?platform=ios')
  const notice = app.on('pages/apps/monitor/video_ios_preview_new').getByRole('alert')
  await expect(notice).toContainText('视频地址获取失败')
  await button(app, '点击重试').click()
  await expect(notice).toContainText('视频连接中断')

  const letGo = platform.hold('camera-film.mp4')
  await button(app, '点击重试').click()
  await expect(notice).toBeHidden()
  await page.clock.runFor(17_000)
  await expect(notice).toContainText('视频连接中断')
  letGo()
  await expectMovingPicture(app)
  await page.clock.runFor(2_000)
  await expect(notice).toBeHidden()
  await button(app, '向上').click()
  await expect(app.toast(`/api/${api}operate_point`)).toBeVisible()

  platform.on('GET', `${api}getPreviewURLs`, () => 'rtsp://viewer:top-secret@cameras.example.com/7')
  await button(app, '返回').click()
  await button(app, camera.name).click()
  await expect(notice).toContainText('未配置视频服务，无法播放')
})

test('a playback follows its range, and shows nothing under one that is refused', async ({
  app,
  page,
  platform,
}) => {
  test.slow()
  const pick = async (label: string, day: string) => {
    await app.shown.getByRole('group', { name: label }).getByRole('button').click()
    const wheels = page.locator('.van-picker-group:visible')
    await wheels.locator('.van-picker-column').nth(2).getByText(day).click()
    await wheels.getByText('下一步').click()
    await wheels.getByText('确认').click()
    await expect(wheels).toBeHidden()
  }
  const asked = () => platform.sent(`${api}getPlaybackURLs`).map(({ fields }) => fields)
  await openCamera(app, '?now=2026-05-10T09:07:05', '视频历史回放')
  await expectMovingPicture(app)
  const first = {
    cameraIndexCode: camera.deviceId,
    protocol: 'rtsp',
    beginTime: camera.createTime,
    endTime: '2026-05-10 23:59:59',
  }
  expect(asked()).toEqual([first])

  await pick('回放开始时间:', '11')
  await expect(app.shown.getByRole('alert')).toHaveText('开始时间不能大于结束时间')
  await expect(app.shown.locator('video')).toHaveJSProperty('readyState', 0)
  await pick('回放结束时间:', '12')
  await expectMovingPicture(app)
  expect(asked()).toEqual([
    first,
    {
      ...first,
      beginTime: expect.stringMatching(/^2026-05-11 09:0\d:\d\d$/),
      endTime: expect.stringMatching(/^2026-05-12 09/),
    },
  ])

  platform.once(`${api}getPlaybackURLs`, () => new Response(null, { status: 500 }))
  await pick('回放开始时间:', '10')
  await expect(app.shown.getByRole('alert')).toContainText('视频地址获取失败')
  await expect(app.shown.locator('video')).toHaveJSProperty('readyState', 0)
})

test('without a camera nothing is asked; the sample camera plays', async ({ app, platform }) => {
  await app.logIn(people.areaManager, 'pages/apps/monitor/video_preview_new')
  await button(app, '放大').click()
  await button(app, '返回上级').click()
  await app.open('pages/apps/monitor/video_back_new')
  await expect(app.shown.getByRole('alert')).toHaveText('请从视频监控列表选择摄像头')
  await app.open('pages/apps/monitoring')
  expect(platform.received.filter(({ path }) => path.startsWith(api))).toEqual([])
  await button(app, 'Live').click()
  await expectMovingPicture(app)
})

test('Android tries the companion app for an older camera before it fetches it', async ({ app, page }) => {
  await page.route('**/app-release.apk', (route) => route.fulfill({ body: 'package' }))
  await app.logIn(people.areaManager, list, '?platform=android')
  const addresses = await phoneWith(app)
  await app.tab('视频历史回放').click()
  const download = page.waitForEvent('download')
  await button(app, older.name).click()
  await expect(app.toast('澜岫工程工具下载进度:100%')).toBeVisible()
  expect((await download).suggestedFilename()).toBe('app-release.apk')
  expect(decodeURIComponent(addresses.join()).split(';').slice(1, -1)).toEqual([
    'action=activity.MainActivity',
    'package=com.example.camera',
    'S.titlebar-color=#FF0000',
    `S.device-id=${older.deviceId}`,
    `S.device-name=${older.deviceName}`,
    `S.project-name=${older.name}`,
    `S.construct-name=${older.constName}`,
    `S.unit-type-str=${older.unitTypeStr}`,
    `S.bind-time=${older.createTime}`,
    'S.unbind-time=',
    'S.type=1',
    'S.version=3.2.1',
    expect.stringMatching(/^S.browser_fallback_url=http.*#missing$/),
  ])
  await expect(app.on(list)).toBeVisible()

  await page.route('**/app-release.apk', (route) => route.fulfill({ status: 404, body: 'not found' }))
  await button(app, older.name).click()
  await expect(app.toast('下载失败')).toBeVisible()
})

test('an iPhone tries the companion app, then its page in the store', async ({ app }) => {
  await app.logIn(people.areaManager, list, '?platform=ios')
  const addresses = await phoneWith(app)
  await button(app, older.name).click()
  await expect(app.toast('app未安装,跳转App Store下载安装')).toBeVisible()
  const {
    name,
    constName: danwei,
    deviceName: shebei,
    unitTypeStr: fenxiang,
    deviceId: cameraSyscode,
  } = older
  await expect
    .poll(() => addresses)
    .toEqual([
      `examplecamera://video?${new URLSearchParams({ name, danwei, shebei, fenxiang, cameraSyscode })}`,
      'itms-apps://apps.apple.com/app/id0000000000',
    ])
})

test.describe('through a media server', () => {
  test.skip(!hasMediaServer || !hasSiteCamera, 'Janus or GStreamer’s RTSP server is not installed')

  test('all who watch a camera share its stream, which outlives a restart and ends with the last of them', async ({
    app,
    other,
    page,
    site,
    mediaServer,
    url,
  }) => {
    test.slow()
    const server = await RoomServer.start(url, `--media-server=${mediaServer.url}`)
    await server.serve(app, other)
    const seen: string[] = []
    page.on('console', (message) => seen.push(message.text(), message.location().url))
    page.on('response', async (response) => {
      if (response.url().startsWith(server.address)) seen.push(await response.text().catch(() => ''))
    })
    await openCamera(app)
    await expectMovingPicture(app)
    await countNoPictures(other)
    await openCamera(other)
    await expectMovingPicture(other)
    expect(site.watching).toBe(1)
    seen.push(execSync('ps ax -o args', { encoding: 'utf8' }))

    // Who steers a camera has to see at once what it does: nothing is played from a store.
    site.freeze(true)
    await expect.poll(() => isStill(app)).toBe(true)
    const isWaiting = other.shown.getByText('加载中...')
    await expect(isWaiting).toBeVisible()
    site.freeze(false)
    await expect(isWaiting).toBeHidden()
    await other.page.close()

    await mediaServer.stop()
    await expect.poll(() => site.watching).toBe(0)
    await mediaServer.startAgain()
    await expectMovingPicture(app)
    await expect.poll(() => site.watching).toBe(1)
    await button(app, '返回上级').click()
    await expect.poll(() => site.watching).toBe(0)

    await button(app, camera.name).click()
    await expectMovingPicture(app)
    await server.stop('SIGKILL')
    await expect.poll(() => site.watching).toBe(0)
    expect(server.log.match(/doesn’t answer/g)).toHaveLength(1)
    for (const part of ['a=rtpmap', 'ffmpeg']) expect(seen.join()).toContain(part)
    expect(seen.join() + server.log + (await page.content())).not.toContain(cameraPassword)
  })

  test('a recording goes on where it was paused or broke off, and can be seen again when it has ended', async ({
    app,
    platform,
    site,
  }) => {
    test.slow()
    const beginnings = () =>
      platform.sent('videoroom/watch').map(({ body }) => (body as { from: number }).from)
    await countNoPictures(app)
    await openCamera(app, '', '视频历史回放')
    await expectMovingPicture(app)
    const video = app.shown.locator('video')
    const second = () => video.evaluate((element: HTMLVideoElement) => element.currentTime)
    await expect.poll(second).toBeGreaterThan(1)
    await video.evaluate((element: HTMLVideoElement) => element.pause())
    await expect.poll(() => site.watching).toBe(0)
    const pausedAt = await second()
    await video.evaluate((element: HTMLVideoElement) => element.play())
    await expectMovingPicture(app)
    site.cut()
    await expect(app.shown.getByRole('alert')).toContainText('录像已播放完', { timeout: 20_000 })
    await button(app, '重新播放').click()
    await expectMovingPicture(app)
    const [first, afterPause, afterCut, last] = beginnings()
    expect([first, last]).toEqual([0, 0])
    expect(afterPause).toBeCloseTo(pausedAt, 0)
    expect(afterCut).toBeGreaterThan(pausedAt)
    await button(app, '返回上级').click()
    await expect.poll(() => site.watching).toBe(0)
  })

  test.describe(() => {
    test.use({ films: ['h265', 'large'] })

    test('a camera is seen whatever it sends, and not heard', async ({ app, platform, site }) => {
      test.slow()
      let film: Film = 'h265'
      platform.on('GET', `${api}getPreviewURLs`, () => site.address(film))
      await openCamera(app)
      await expectMovingPicture(app)
      const tracks = await app.shown
        .locator('video')
        .evaluate((video: HTMLVideoElement) =>
          (video.srcObject as MediaStream).getTracks().map(({ kind }) => kind),
        )
      expect(tracks).toEqual(['video'])
      await button(app, '返回上级').click()
      film = 'large'
      await button(app, camera.name).click()
      await expectMovingPicture(app)
      await button(app, '返回上级').click()
      await expect.poll(() => site.watching).toBe(0)
    })
  })
})
