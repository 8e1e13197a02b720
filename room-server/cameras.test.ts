import { afterEach, expect, test, vi } from 'vitest'
import { RoomServer } from '../tests/room-server'
import { Cameras } from './cameras'
import { MediaServer } from './media-server'

const path = 'video-monitor/projectunitdevice/getPreviewURLs'
const entry = { token: 'token', asked: { path, data: { cameraIndexCode: '7' } } }
const noAddress = '视频地址获取失败'

const attach = vi.spyOn(MediaServer.prototype, 'attach')
afterEach(() => {
  attach.mockReset()
  vi.unstubAllEnvs()
})

const camerasAt = (data: unknown, code = 200, msg = '') =>
  new Cameras(
    async () => Response.json({ code, msg, data }),
    [new MediaServer('http://127.0.0.1:1/janus', '')],
  )

test.each([
  ['names another request', camerasAt('rtsp://site/7'), 'blade-user/myInfo', noAddress],
  ['is refused by the platform', camerasAt(null, 400, '无权查看'), path, '无权查看'],
  ['gets no address', camerasAt(null), path, noAddress],
  ['gets an address of another kind', camerasAt('file:///etc/passwd'), path, noAddress],
])('who %s opens nothing', async (_, cameras, asked, message) => {
  await expect(cameras.watch({ ...entry, asked: { ...entry.asked, path: asked } })).rejects.toThrow(message)
  expect(attach).not.toHaveBeenCalled()
})

test('without ffmpeg only the cameras are missing, and everybody concerned is told', async () => {
  vi.stubEnv('PATH', '')
  const watching = camerasAt('rtsp://site/7').watch(entry)
  await expect(watching).rejects.toThrow('未配置视频服务，无法播放')
  expect(attach).not.toHaveBeenCalled()

  const server = await RoomServer.start('http://127.0.0.1:1', '--media-server=http://127.0.0.1:1/janus')
  expect(server.address).toMatch(/^http/)
  await vi.waitUntil(() => server.log.includes('apt install ffmpeg'))
  await server.stop()
})
