/*
 * Lets browsers meet in rooms whose pictures pass through the media server Janus, and checks that
 * they keep or regain each other's picture when the line, the room server or the media server
 * fails. The `mediaServer` fixture can be hung, stopped and started again, and its `guests` shows
 * whether those who left were let go. Where the room server itself has to stop, it runs as a
 * process of its own, and both pages are pointed to it before they join.
 */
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
  // Two phones and six in the crowd, more than the six people with whom a room is full in
  // room.spec.ts.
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
  // The crowd's pages are still open here, so the count falls because the meeting was closed, not
  // because windows were.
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
  // Runs before the page's own scripts, so connections the app opens are recorded for the steps
  // that later cut or narrow them.
  await other.page.addInitScript(() => {
    const connections: RTCPeerConnection[] = []
    window.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(configuration?: RTCConfiguration) {
        super(configuration)
        connections.push(this)
      }
    }
    Object.assign(window, { connections })
  })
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

    // Who can't ask for news is there as long as anything comes.
    await other.page.evaluate(sendSmallPictureOnly)
    await app.page.waitForTimeout(3_000)
    // The page's requests stop, but its media goes on, so after ten seconds without a request the
    // picture has to be still moving. It may go once the connections are closed too.
    await other.page.context().setOffline(true)
    await app.page.waitForTimeout(10_000)
    await expectMoving(picture)
    await other.page.evaluate('connections.forEach((connection) => connection.close())')
    await expect(picture).toBeHidden({ timeout: 20_000 })
    await expect.poll(() => mediaServer.guests()).toBe(1)
    await other.page.context().setOffline(false)
    await expectBoth()

    // The locator would find a new picture as well. A handle to the present element shows that the
    // old one is gone, so that `expectBoth` can't pass on a leftover.
    const before = await picture.elementHandle()
    await server.stop()
    await server.startAgain()
    await before!.waitForElementState('hidden')
    await expectBoth()

    mediaServer.hang()
    await expect(app.shown.getByText('连线失败')).toBeVisible({ timeout: 25_000 })
    await expect(other.shown.getByText('连线失败')).toBeVisible()
    await mediaServer.stop()
    await mediaServer.startAgain()
    await expectBoth()
    // The dot stops at the end of a line, so this counts lines: one report for the whole outage,
    // though two phones met it.
    expect(server.log.match(/media server.*/g)).toHaveLength(1)

    await other.tap('挂断')
    await expect(picture).toBeHidden()
    await expect.poll(() => mediaServer.guests()).toBe(1)
  } finally {
    await server.stop()
  }
})

declare const connections: RTCPeerConnection[]

/** Runs in the page of a phone without a microphone, whose line has become narrow. */
async function sendSmallPictureOnly(): Promise<void> {
  for (const sender of connections.flatMap((connection) => connection.getSenders())) {
    if (sender.track?.kind === 'audio') await sender.replaceTrack(null)
    const parameters = sender.getParameters()
    const large = parameters.encodings.find(({ rid }) => rid === 'large')
    if (!large) continue
    large.active = false
    await sender.setParameters(parameters)
  }
  // Keeps the app from switching the large picture on again. It has to come last, as the loop
  // needs the real method.
  RTCRtpSender.prototype.setParameters = () => Promise.resolve()
}

test('odd descriptions of one phone neither end the media server nor keep others out', async ({
  app,
  mediaServer,
  other,
  platform,
  url,
}) => {
  const [me, another, attacker] = everybody
  const post = async (path: string, body: object) => {
    const headers = { 'Content-Type': 'application/json' }
    const answer = await fetch(`${url}/api/videoroom/${path}`, {
      method: 'POST',
      headers,
      body: JSON.stringify(body),
    })
    return ((await answer.json()) as { data: unknown }).data
  }
  // SDP lines end in CRLF, the last one included. Just the type and the number of the header
  // extension vary.
  const description = (type: string, extension: number) => ({
    type,
    sdp: [
      'v=0',
      'o=- 1 2 IN IP4 127.0.0.1',
      's=-',
      't=0 0',
      'm=audio 9 UDP/TLS/RTP/SAVPF 111',
      'c=IN IP4 0.0.0.0',
      'a=ice-ufrag:abcd',
      `a=ice-pwd:${'a'.repeat(24)}`,
      `a=fingerprint:sha-256 ${Array(32).fill('AB').join(':')}`,
      'a=setup:actpass',
      'a=mid:0',
      `a=extmap:${extension} urn:ietf:params:rtp-hdrext:sdes:mid`,
      'a=sendonly',
      'a=rtcp-mux',
      'a=rtpmap:111 opus/48000/2\r\n',
    ].join('\r\n'),
  })
  // -1 lies outside the numbers an extension may have; in the second case an answer follows the
  // offer from the same side.
  for (const descriptions of [
    [description('offer', -1)],
    [description('offer', 4), description('answer', 4)],
  ]) {
    const token = platform.issueToken(attacker.id)
    const entry = { ...runningMeeting(platform), userId: attacker.account, token }
    const stay = await post('enter', entry)
    const [{ guest }] = (await post('news', { stay, heard: 0 })) as [{ guest: string }]
    const signals = descriptions.map((description) => ({ guest, signal: { description } }))
    await post('signal', { stay, signals })
  }
  await join(app, platform, me)
  await join(other, platform, another)
  await expectMoving(pictureOf(app, another))
  // Two remain once the entries made above are gone again, with twenty seconds for that.
  await expect.poll(() => mediaServer.guests(), { timeout: 20_000 }).toBe(2)
})
