/*
 * Checks with which refusal a camera stream ends, or fails to begin. The table test puts shell
 * scripts in place of ffprobe and ffmpeg, so the words and times they tell are fixed. The later
 * tests leave PATH alone and share one site camera and one UDP socket, which receives the picture
 * as a media server would.
 */
import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import { hasSiteCamera, SiteCamera } from '../tests/site-camera'
import { CameraStream } from './camera-stream'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

/** Ten seconds pass at once for whoever waits for a camera. */
const fakeTimers = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
/**
 * If this were shorter than the limit in camera-stream.ts, the faked clock would stop before the
 * silence timer fires.
 */
const patience = 10_000

// The last second counts as the end: 59.5 s of 60 gives 410, 50 s gives 404. The clock range
// crosses midnight and is 60 s long too. `now-` names no end and `0-0` has no length, so both
// count as endless, and stopping at 59.5 s is a loss.
test.each([
  [5, '[rtsp @ 0x1] Received BYE for stream 0 (1/1)', 410],
  [59.5, 'a=range:npt=0-60', 410],
  [59.5, 'a=range:npt=0:00:00-0:01:00', 410],
  [59.5, 'a=range:clock=20260420T235930Z-20260421T000030Z', 410],
  [50, 'a=range:clock=20260420T235930Z-20260421T000030Z', 404],
  [59.5, 'a=range:npt=now-', 404],
  [59.5, 'a=range:npt=0-0', 404],
])('a recording that stops after %d s of "%s" tells %d', async (seconds, word, code) => {
  const folder = mkdtempSync(join(tmpdir(), 'ffmpeg-'))
  const program = (name: string, ...lines: string[]) =>
    writeFileSync(join(folder, name), ['#!/bin/sh', ...lines].join('\n'), { mode: 0o700 })
  program('ffprobe', 'echo h264')
  program('ffmpeg', `echo '${word}' >&2`, `echo '0, 0, ${seconds * 90_000}, 3600, 518, 0xe9660799'`)
  // Only the two scripts are found here; `echo` is built into the shell, so they need no other
  // program.
  vi.stubEnv('PATH', folder)
  const stream = new CameraStream('rtsp://site/7')
  await stream.prepare()
  await stream.play('127.0.0.1:9')
  expect(await stream.over).toMatchObject({ code })
  rmSync(folder, { recursive: true })
})

describe.skipIf(!hasSiteCamera)('a camera', () => {
  const mediaServer = createSocket('udp4')
  let site: SiteCamera
  beforeAll(async () => {
    site = await SiteCamera.start('recording')
    await once(mediaServer.bind(0, '127.0.0.1'), 'listening')
  })
  afterAll(() => {
    site.stop()
    mediaServer.close()
  })

  /** Resolves when something is seen. */
  async function play(from: number): Promise<CameraStream> {
    const stream = new CameraStream(site.address('recording'), from)
    await stream.prepare()
    void stream.play(`127.0.0.1:${mediaServer.address().port}`)
    await once(mediaServer, 'message')
    return stream
  }

  test.each([
    ['in the midst of a recording can be asked again', 0, { code: 404 }],
    ['at its end has shown all', 7.5, { code: 410, message: '录像已播放完' }],
  ])('that hangs up %s', async (_, from, why) => {
    const stream = await play(from)
    site.cut()
    expect(await stream.over).toMatchObject(why)
  })

  test('that falls silent has gone', async () => {
    // This comes before play(), since the silence timer is made by whichever setTimeout is in
    // place when reading begins.
    fakeTimers()
    const stream = await play(0)
    site.freeze(true)
    await vi.advanceTimersByTimeAsync(patience)
    expect(await stream.over).toMatchObject({ code: 404 })
    site.freeze(false)
  })

  test('that refuses to show anything is given up', async () => {
    const stream = new CameraStream(`${site.address('recording')}s`)
    await expect(stream.prepare()).rejects.toMatchObject({ message: '摄像头拒绝连接', code: 400 })
  })

  test('that never says a word is given up, and nothing in its address is taken for an order', async () => {
    fakeTimers()
    const camera = createServer()
    await once(camera.listen(0, '127.0.0.1'), 'listening')
    const { port } = camera.address() as AddressInfo
    // The playlist gets the scheme in small letters, the quote escaped and the line break dropped.
    // So `it's` and `file` run together in the question below, instead of `file` beginning a
    // second entry.
    const stream = new CameraStream(`RTSP://127.0.0.1:${port}/it's\nfile '/etc/passwd`)
    // The expectation is attached before the clock moves, so the rejection finds a handler when it
    // comes.
    const failing = expect(stream.prepare()).rejects.toMatchObject({ message: '摄像头没有响应', code: 400 })
    const [line] = await once(camera, 'connection')
    const [question] = await once(line, 'data')
    expect(String(question)).toContain(`OPTIONS rtsp://127.0.0.1:${port}/it'sfile '/etc/passwd RTSP/1.0\r\n`)
    await vi.advanceTimersByTimeAsync(patience)
    await failing
    camera.close()
  })
})
