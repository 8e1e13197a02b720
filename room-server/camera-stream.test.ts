import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import { hasSiteCamera, SiteCamera } from '../tests/site-camera'
import { CameraStream } from './camera-stream'

afterEach(() => void vi.useRealTimers())

/** Ten seconds pass at once for whoever waits for a camera. */
const fakeTimers = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
const patience = 10_000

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
    const stream = new CameraStream(`rtsp://127.0.0.1:${port}/it's\nfile '/etc/passwd`)
    const failing = expect(stream.prepare()).rejects.toMatchObject({ message: '摄像头没有响应', code: 400 })
    const [line] = await once(camera, 'connection')
    const [question] = await once(line, 'data')
    expect(String(question)).toContain(`OPTIONS rtsp://127.0.0.1:${port}/it'sfile '/etc/passwd RTSP/1.0\r\n`)
    await vi.advanceTimersByTimeAsync(patience)
    await failing
    camera.close()
  })
})
