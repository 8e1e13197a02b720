import { rooms } from '../server/blocks/meeting-room/rooms'
import { everybody } from '../server/blocks/persons/people'
import { expect, people } from './app'
import { Crowd } from './crowd'
import { expectMoving, join, pictureOf, runningMeeting, switchTo } from './in-meeting'
import { hasMediaServer, test } from './media-server'
import { RoomServer } from './room-server'

test.skip(!hasMediaServer, 'Janus is not installed')

test('eight people see each other until the meeting is closed', async ({
  app,
  browser,
  mediaServer,
  other,
  platform,
  url,
}) => {
  test.slow()
  const [me, another, ...others] = everybody.slice(0, 8)
  const crowd = await Crowd.gather(browser)
  await join(app, platform, me)
  await join(other, platform, another)
  await crowd.enter(url, platform, others)
  for (const guest of [another, ...others]) await expectMoving(pictureOf(app, guest))
  await expectMoving(pictureOf(other, me))

  platform.state(rooms).close(runningMeeting(platform))
  await expect(app.shown.getByText('会议已经结束')).toBeVisible()
  await expect(other.shown.getByText('会议已经结束')).toBeVisible()
  await expect.poll(() => mediaServer.guests(), { timeout: 30_000 }).toBe(0)
  await crowd.disperse()
})

test('a meeting through a media server outlasts a cut and a restart of either server', async ({
  app,
  mediaServer,
  other,
  platform,
  url,
}) => {
  test.slow()
  const server = await RoomServer.start(url, `--media-server=${mediaServer.url}`)
  try {
    await server.serve(app, other)
    await join(app, platform, people.areaManager)
    await join(other, platform, people.supervisor)
    const picture = pictureOf(app, people.supervisor)
    const expectBoth = async () => {
      await expectMoving(picture)
      await expectMoving(pictureOf(other, people.areaManager))
    }
    await expectBoth()
    // What the second of the browser's test cameras sees can't be sent.
    await switchTo(other, 'fake_device_1')
    await switchTo(other, 'fake_device_2')
    await expectMoving(picture)

    await other.page.context().setOffline(true)
    await expect(picture).toBeHidden({ timeout: 20_000 })
    await expect.poll(() => mediaServer.guests()).toBe(1)
    await other.page.context().setOffline(false)
    await expectBoth()

    const before = await picture.elementHandle()
    await server.stop()
    await server.startAgain()
    await before!.waitForElementState('hidden')
    await expectBoth()

    await mediaServer.stop()
    await expect(app.shown.getByText('连线失败')).toBeVisible()
    await expect(other.shown.getByText('连线失败')).toBeVisible()
    await mediaServer.startAgain()
    await expectBoth()
    expect(server.log.match(/media server.*/g)).toHaveLength(1)

    await other.tap('挂断')
    await expect(picture).toBeHidden()
    await expect.poll(() => mediaServer.guests()).toBe(1)
  } finally {
    await server.stop()
  }
})
