/*
 * Checks whom Cameras turns away before a media server is asked, and that a missing ffmpeg stops
 * only the cameras. The platform is a function with a fixed reply, and a spy on `attach` shows
 * whether a request got as far as a media server. The spy is shared, so its calls are cleared
 * after each test.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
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

/**
 * `code` goes into the body while the HTTP status stays 200, so a refusal is read from the reply
 * itself.
 */
const camerasAt = (data: unknown, code = 200, msg = '') =>
  new Cameras(
    async () => Response.json({ code, msg, data }),
    [new MediaServer('http://127.0.0.1:1/janus', '')],
  )

// The first row has a good address but fails by its path, before the platform is asked. With null
// the answer becomes an empty object, which is no address either.
test.each([
  ['names another request', camerasAt('rtsp://site/7'), 'blade-user/myInfo', noAddress],
  ['is refused by the platform', camerasAt(null, 400, '无权查看'), path, '无权查看'],
  ['gets no address', camerasAt(null), path, noAddress],
  ['gets an address of another kind', camerasAt('file:///etc/passwd'), path, noAddress],
])('who %s opens nothing', async (_, cameras, asked, message) => {
  await expect(cameras.watch({ ...entry, asked: { ...entry.asked, path: asked } })).rejects.toThrow(message)
  expect(attach).not.toHaveBeenCalled()
})

test('one login opens only a few cameras at a time', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'ffprobe-'))
  // It says nothing for a second: the first five are still open when the sixth asks, and then fail
  // because no codec was named.
  writeFileSync(join(folder, 'ffprobe'), '#!/bin/sh\nexec /bin/sleep 1', { mode: 0o700 })
  vi.stubEnv('PATH', folder)
  const cameras = camerasAt('rtsp://site/7')
  const open = (number: number, token = 'token') =>
    cameras
      .watch({ token, asked: { path, data: { cameraIndexCode: number } } })
      .catch(({ message }: Error) => message)
  const [refused, tooMany] = ['摄像头拒绝连接', '打开的摄像头过多，请稍后重试']
  expect(await Promise.all([1, 2, 3, 4, 5, 6].map((number) => open(number)))).toEqual([
    ...Array<string>(5).fill(refused),
    tooMany,
  ])
  // Each failure has given its place back, so the same login can now open camera 6.
  expect(await Promise.all([open(6), open(7, 'another')])).toEqual([refused, refused])
  rmSync(folder, { recursive: true })
})

test('without ffmpeg only the cameras are missing, and everybody concerned is told', async () => {
  vi.stubEnv('PATH', '')
  const watching = camerasAt('rtsp://site/7').watch(entry)
  // The program can't be started, so prepare() fails with this message before `attach` is reached.
  await expect(watching).rejects.toThrow('未配置视频服务，无法播放')
  expect(attach).not.toHaveBeenCalled()

  const server = await RoomServer.start('http://127.0.0.1:1', '--media-server=http://127.0.0.1:1/janus')
  expect(server.address).toMatch(/^http/)
  await vi.waitUntil(() => server.log.includes('apt install ffmpeg'))
  await server.stop()
})
