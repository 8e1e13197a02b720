/*
 * Puts people into meetings in browsers with test cameras and microphones, and checks what they
 * see, hear and are told when devices, lines, servers or sessions fail. They enter by `join` or,
 * over the list of meetings, by `joinFromList`. Then `pictureOf` finds the video of one person,
 * `expectMoving` proves that it runs, and `loudness` measures its sound. Tests that need a camera
 * or microphone to fail replace `getUserMedia` in an init script, which has to be added before the
 * page is opened.
 */
import type { Locator } from '@playwright/test'
import { rooms } from '../server/blocks/meeting-room/rooms'
import { everybody } from '../server/blocks/persons/people'
import { type App, expect, people, test } from './app'
import { expectMoving, join, pictureOf, plainRoom, runningMeeting, store, switchTo } from './in-meeting'
import { RoomServer } from './room-server'

/**
 * Expected both for somebody else's name and for an unknown room number, so the text does not tell
 * which of them was wrong.
 */
const invalid = '会议凭证无效，请返回后重新进入会议'

/**
 * Ends on the page that holds the video together with the form, and needs a meeting under way
 * whose card can be tapped.
 */
async function joinFromList(app: App, person: { account: string }) {
  await app.logIn(person, 'pages/apps/video_remote')
  await app.card('会议中').click()
  await expect(app.on('pages/task/videoonline/liveroom_with_from')).toBeVisible()
}

/** The loudest that comes with the picture within a second; the test microphone beeps once in this time. */
function loudness(video: Locator): Promise<number> {
  return video.evaluate(async (element: HTMLVideoElement) => {
    const context = new AudioContext()
    const analyser = context.createAnalyser()
    // The analyser is not connected to the speakers, so measuring plays nothing.
    context.createMediaStreamSource(element.srcObject as MediaStream).connect(analyser)
    const samples = new Float32Array(analyser.fftSize)
    let loudest = 0
    // 60 looks with pauses of 20 ms cover at least 1.2 s, longer than the time between two beeps.
    // At 48 kHz the default 2048 samples span about 43 ms, so looks that keep to their pauses
    // overlap and leave no gap for a beep to slip through.
    for (let look = 0; look < 60; look++) {
      await new Promise((resolve) => setTimeout(resolve, 20))
      analyser.getFloatTimeDomainData(samples)
      loudest = Math.max(loudest, ...samples)
    }
    // Polling calls this function again and again, and each context left open would hold on to
    // audio resources.
    await context.close()
    return loudest
  })
}

test('two people see and hear each other until one closes the window', async ({ app, other, platform }) => {
  await join(app, platform, people.areaManager)
  await expect(app.shown.getByText('已进入会议室，等待其他人加入')).toBeVisible()
  await join(other, platform, people.supervisor)
  const picture = pictureOf(app, people.supervisor)
  await expectMoving(picture)
  await expectMoving(pictureOf(other, people.areaManager))
  await expect.poll(() => loudness(picture)).toBeGreaterThan(0.01)

  await other.shown.getByRole('button', { name: '静音' }).click()
  // Silence has a limit of its own, ten times below the one for sound, so a level in between
  // satisfies neither check.
  await expect.poll(() => loudness(picture)).toBeLessThan(0.001)
  await other.shown.getByRole('button', { name: '已静音' }).click()
  await expect.poll(() => loudness(picture)).toBeGreaterThan(0.01)

  await other.page.close()
  // A window may close before its goodbye has left; then the room notices the silence.
  const soon = { timeout: 20_000 }
  await expect(picture).toBeHidden(soon)
  await expect(app.shown.getByText('已进入会议室，等待其他人加入')).toBeVisible(soon)
})

test('who refuses the camera still hears and sees, and can open it later', async ({
  app,
  other,
  platform,
}) => {
  test.slow()
  await other.page.addInitScript(() => {
    const devices = navigator.mediaDevices
    const open = devices.getUserMedia.bind(devices)
    // Refuses as long as `allowed` is not set on the window, and then just what includes video;
    // sound alone still opens.
    devices.getUserMedia = (wanted) =>
      wanted?.video && !('allowed' in window) ? Promise.reject(new Error('refused')) : open(wanted)
  })
  await join(app, platform, people.areaManager)
  await join(other, platform, people.supervisor)
  const seen = pictureOf(other, people.areaManager)
  await expectMoving(seen)
  await expect.poll(() => loudness(seen)).toBeGreaterThan(0.01)
  await expect(app.shown.getByText('对方未打开摄像头')).toBeVisible()

  await other.page.evaluate(() => Object.assign(window, { allowed: true }))
  await switchTo(other, 'fake_device_0')
  await expectMoving(pictureOf(app, people.supervisor))
  await switchTo(other, 'fake_device_1')
  // What the second of the browser's test cameras sees can't be sent; the third one's can.
  await switchTo(other, 'fake_device_2')
  await expectMoving(pictureOf(app, people.supervisor))
})

test('what a call takes is missed by everybody until the phone is back, and opened again', async ({
  app,
  other,
  platform,
}) => {
  const missing = {
    microphone: app.shown.getByText('对方麦克风未打开'),
    camera: app.shown.getByText('对方未打开摄像头'),
  }
  const unheard = other.shown.getByText('其他人听不到您的声音')
  // `muted` belongs to the browser and can't be assigned, so a property on the track itself covers
  // it; the event then makes the app look.
  const mute = (muted: boolean) =>
    pictureOf(other, { account: '我' }).evaluate((video: HTMLVideoElement, muted) => {
      const [microphone] = (video.srcObject as MediaStream).getAudioTracks()
      Object.defineProperty(microphone, 'muted', { value: muted, configurable: true })
      microphone.dispatchEvent(new Event(muted ? 'mute' : 'unmute'))
    }, muted)
  // `isInCall` changes before the event is sent, so that the app, on reacting, already finds the
  // devices taken or free.
  const turn = (visibility: string) =>
    other.page.evaluate(`isInCall = ${visibility === 'hidden'}
    Object.defineProperty(document, 'visibilityState', { value: '${visibility}', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))`)
  await other.page.addInitScript(() => {
    const devices = navigator.mediaDevices
    const open = devices.getUserMedia.bind(devices)
    Object.assign(window, { isInCall: false })
    devices.getUserMedia = (wanted) =>
      (window as unknown as { isInCall: boolean }).isInCall
        ? Promise.reject(new Error('taken'))
        : open(wanted)
  })
  await join(app, platform, people.areaManager)
  await join(other, platform, people.supervisor)
  const picture = pictureOf(app, people.supervisor)
  await expectMoving(picture)
  await mute(true)
  await expect(missing.microphone).toBeVisible()
  await expect(unheard).toBeVisible()
  await mute(false)
  await expect(missing.microphone).toBeHidden()
  await turn('hidden')
  await pictureOf(other, { account: '我' }).evaluate((video: HTMLVideoElement) => {
    for (const track of (video.srcObject as MediaStream).getTracks()) {
      track.stop()
      // `stop` fires no `ended` by itself; that event comes when something other than the page's
      // own `stop` ends the track, as a call does.
      track.dispatchEvent(new Event('ended'))
    }
  })
  await expect(missing.microphone).toBeVisible()
  await expect(missing.camera).toBeVisible()
  await expect(unheard).toBeVisible()
  // Who only listens is there all the same.
  await expect(app.shown.getByText('等待其他人加入')).toBeHidden()

  await turn('visible')
  await expectMoving(picture)
  await expect.poll(() => loudness(picture)).toBeGreaterThan(0.01)
  await expect(missing.microphone).toBeHidden()
  await expect(missing.camera).toBeHidden()
  await expect(unheard).toBeHidden()
})

test('after an interruption both are back, and no token reaches the console', async ({
  app,
  other,
  platform,
}) => {
  const written: string[] = []
  // The address of a failed request stands in the message's location, not necessarily in its text.
  other.page.on('console', (message) => written.push(message.text(), message.location().url))
  await join(app, platform, people.areaManager)
  await join(other, platform, people.supervisor)
  const picture = pictureOf(app, people.supervisor)
  await expectMoving(picture)

  await other.page.context().setOffline(true)
  await expect(other.shown.getByText('网络已断开，正在重新连接…')).toBeVisible()
  await expect(picture).toBeHidden({ timeout: 12_000 })
  await other.page.context().setOffline(false)
  await expectMoving(picture)
  await expectMoving(pictureOf(other, people.areaManager))
  // Proves that requests to the room did leave lines in the console; without them the next check
  // would pass on an empty log.
  expect(written.join()).toContain('videoroom/')
  expect(written.join()).not.toContain(await other.stored('access_token'))
})

test('nobody is in a room twice', async ({ app, other, platform }) => {
  await join(app, platform, people.supervisor)
  await join(other, platform, people.supervisor)
  await expect(app.shown.getByText('您已在其他设备上进入此会议')).toBeVisible()
  await expect(other.shown.getByText('已进入会议室，等待其他人加入')).toBeVisible()
})

test('who hangs up is gone for the others, and the camera is off', async ({ app, other, platform }) => {
  await join(app, platform, people.areaManager)
  await join(other, platform, people.supervisor)
  await expectMoving(pictureOf(app, people.supervisor))
  // The tracks are kept from before hanging up, as the video goes away with its page and could not
  // be asked afterwards.
  const devices = await pictureOf(other, { account: '我' }).evaluateHandle((video: HTMLVideoElement) =>
    (video.srcObject as MediaStream).getTracks(),
  )
  await other.shown.getByRole('button', { name: '挂断' }).click()
  await expect(other.on('pages/task/home')).toBeVisible()
  await expect(pictureOf(app, people.supervisor)).toBeHidden()
  expect(await devices.evaluate((tracks) => tracks.map(({ readyState }) => readyState))).toEqual([
    'ended',
    'ended',
  ])
})

test('the camera is off too for who asked for the other one before the first had opened', async ({
  app,
  platform,
}) => {
  await app.page.addInitScript(() => {
    const devices = navigator.mediaDevices
    const open = devices.getUserMedia.bind(devices)
    const tracks: MediaStreamTrack[] = []
    const allowed = new Promise((allow) => Object.assign(window, { tracks, allow }))
    devices.getUserMedia = async (wanted) => {
      // Each call waits here for `allow`, so the switch below is asked for while the first camera
      // is still opening.
      await allowed
      const stream = await open(wanted)
      tracks.push(...stream.getTracks())
      return stream
    }
  })
  await join(app, platform, people.worker)
  await app.tap('切换镜头')
  await app.page.evaluate('allow()')
  await expectMoving(pictureOf(app, { account: '我' }))
  await app.tap('挂断')
  // `tracks` holds whatever was opened, so a stream that was replaced before it showed counts too;
  // one track left running would put `live` into the set.
  await expect
    .poll(() => app.page.evaluate('[...new Set(tracks.map((track) => track.readyState))]'))
    .toEqual(['ended'])
})

test('the seventh person is told that the room is full', async ({ app, platform }) => {
  // The six enter while the seventh's request is being answered, so none of them has been silent
  // long enough to be dropped.
  platform.once('videoroom/enter', async (usual) => {
    // The supervisor is left out, because the entry under test would otherwise replace one of the
    // six and find a free place.
    for (const { id, account } of everybody.filter((one) => one !== people.supervisor).slice(0, 6)) {
      await platform
        .state(rooms)
        .enter({ ...runningMeeting(platform), userId: account, token: platform.issueToken(id) })
    }
    return usual()
  })
  await join(app, platform, people.supervisor)
  await expect(app.shown.getByText('会议室已满，最多6人同时视频')).toBeVisible()
})

test('the form leaves the video in sight, and keeps what was typed while it is put away', async ({
  app,
  other,
  platform,
}) => {
  await joinFromList(app, people.supervisor)
  await joinFromList(other, people.designer)
  await app.shown.getByRole('button', { name: '查看' }).click()
  const opinion = app.shown.getByPlaceholder('请输入意见')
  await opinion.fill('场地已恢复')
  await expectMoving(pictureOf(app, people.designer))
  const [picture, form] = [pictureOf(app, people.designer), app.shown.getByRole('dialog')]
  const [above, below] = [(await picture.boundingBox())!, (await form.boundingBox())!]
  expect(above.height).toBeGreaterThan(200)
  // The lower edge of the picture may touch the form but not reach under it: a picture from 100 to
  // 320 needs a form that begins at 320 or below.
  expect(above.y + above.height).toBeLessThanOrEqual(below.y)
  await app.tap('返回')
  await expect(opinion).toBeHidden()
  // What its creator may have sent meanwhile is asked for, and what was typed stays.
  const asked = () => platform.sent('orvex/videoremote/detail').length
  const before = asked()
  await app.shown.getByRole('button', { name: '查看' }).click()
  await expect.poll(asked).toBe(before + 1)
  await expect(opinion).toHaveValue('场地已恢复')
})

test('the way into a room goes with the logout, and with the login of somebody else', async ({ app }) => {
  await joinFromList(app, people.supervisor)
  // The supervisor's way into the room was stored by joining before; with the worker logged in it
  // must not lead inside, even with the supervisor's name in the address.
  await app.logIn(people.worker, `pages/task/videoonline/liveroom?userName=${people.supervisor.account}`)
  await expect(app.shown.getByText('连线失败')).toBeVisible()

  await joinFromList(app, people.worker)
  await app.open('pages/my/home')
  await app.shown.getByRole('button', { name: '退出账号' }).click()
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(app.on('pages/login/login')).toBeVisible()
  // The entry has to be gone with the logout itself, not just with the next login.
  expect(await app.stored('TEMP_USER_SIGN')).toBeNull()
})

test('who has refused the microphone is told that nobody hears them', async ({ app, platform }) => {
  await app.page.addInitScript(() => {
    const devices = navigator.mediaDevices
    const open = devices.getUserMedia.bind(devices)
    devices.getUserMedia = (wanted) => (wanted?.audio ? Promise.reject(new Error('refused')) : open(wanted))
  })
  await join(app, platform, people.worker)
  await expect(app.shown.getByRole('alert')).toContainText('其他人听不到您的声音')
})

test('a room server apart from the platform holds a meeting through its restart, and asks who may come in', async ({
  app,
  other,
  platform,
  url,
}) => {
  test.slow()
  const server = await RoomServer.start(url)
  try {
    await server.serve(app, other)
    await joinFromList(app, people.supervisor)
    await joinFromList(other, people.designer)
    await expectMoving(pictureOf(app, people.designer))
    // Held so that the wait below is for this very element to go; the locator alone could find the
    // picture that comes after the restart.
    const before = await pictureOf(app, people.designer).elementHandle()

    await server.stop()
    await expect(app.shown.getByText('网络已断开，正在重新连接…')).toBeVisible()
    await server.startAgain()
    await before!.waitForElementState('hidden')
    await expectMoving(pictureOf(app, people.designer))
    await expectMoving(pictureOf(other, people.supervisor))

    const token = await other.stored('access_token')
    const roomNum = await other.stored('TEMP_ROOM_NUM')
    // Hanging up leads back to the help page, so each try starts from the same place.
    async function expectRefusal(text: string, query = '') {
      await other.open(plainRoom + query)
      await expect(other.shown.getByText(text)).toBeVisible()
      await other.tap('挂断')
      await expect(other.on('pages/my/help')).toBeVisible()
    }
    await other.tap('挂断')
    await expect(other.card('会议中')).toBeVisible()
    // A page that asks the platform nothing, and so doesn't notice the end of its session.
    await other.open('pages/my/help')
    // The token is the visitor's own, the name somebody else's: the two have to belong together.
    await expectRefusal(invalid, `?userName=${people.supervisor.account}`)
    await store(other, { TEMP_ROOM_NUM: '999999' })
    await expectRefusal(invalid)
    // The right number is back, so the refusal that follows can come from the expired token alone.
    await store(other, { TEMP_ROOM_NUM: roomNum })
    platform.expireTokens()
    await expectRefusal('登录失效，请重新登录')

    // The one inside is still in the meeting after the tokens have expired, and none of the
    // refused tries shows up as a guest.
    await expect(app.shown.getByText('已进入会议室，等待其他人加入')).toBeVisible()
    // An empty list shows that the pages really talked to the separate server.
    expect(platform.sent('videoroom/enter')).toEqual([])
    expect(server.log).not.toContain(token)
  } finally {
    await server.stop()
  }
})
