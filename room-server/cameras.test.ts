import { afterEach, expect, test, vi } from 'vitest'
import { Cameras } from './cameras'
import { MediaServer } from './media-server'
import { TestCamera } from './test-camera'

const path = 'video-monitor/projectunitdevice/getPreviewURLs'
const entry = { token: 'token', asked: { path, data: { cameraIndexCode: '7' } } }
const noAddress = '视频地址获取失败'

const attach = vi.spyOn(MediaServer.prototype, 'attach')
afterEach(() => void attach.mockReset())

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

test('what a camera does wrong is told, and takes up no media server', async () => {
  const camera = await TestCamera.start()
  const watching = camerasAt(camera.address('h265')).watch(entry)
  await expect(watching).rejects.toThrow('该摄像头的视频不是H.264格式，手机无法播放')
  expect(attach).not.toHaveBeenCalled()
  camera.stop()
})
