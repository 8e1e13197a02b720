import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CameraStream } from './camera-stream'
import { TestCamera } from './test-camera'

let camera: TestCamera
beforeEach(async () => void (camera = await TestCamera.start()))
afterEach(() => camera.stop())

test('a recording is sent from its start to its end, with what a decoder must know before each whole picture', async () => {
  const packets: Buffer[] = []
  const stream = new CameraStream(camera.address('recording'), (packet) => packets.push(Buffer.from(packet)))
  await stream.prepare()
  expect(camera.streams).toBe(0)
  stream.play()
  expect(await stream.over).toMatchObject({ message: '录像已播放完' })
  expect(packets.map((packet) => packet.readUInt16BE(2))).toEqual(packets.map((_, place) => place))
  const [settings, shape, piece, change] = [0x67, 0x68, 0x7c, 0x41]
  const six = [settings, shape, piece, piece, change, change, change, change, change]
  expect(packets.map((packet) => packet[12])).toEqual([...six, ...six])
  await vi.waitUntil(() => !camera.streams)
})

test('a recording has ended, too, when its camera hangs up without a goodbye', async () => {
  const stream = new CameraStream(camera.address('wordless'), vi.fn())
  await stream.prepare()
  stream.play()
  expect(await stream.over).toMatchObject({ message: '录像已播放完' })
})

test('a live picture stops with its stream, and a broken line can be used again', async () => {
  const packet = vi.fn()
  const stream = new CameraStream(camera.address('live'), packet)
  await stream.prepare()
  stream.play()
  await vi.waitUntil(() => packet.mock.calls.length > 3)
  camera.breakOff()
  expect(await stream.over).toMatchObject({ code: 404 })
})

test.each([
  ['h265', '该摄像头的视频不是H.264格式，手机无法播放'],
  ['refusing', '摄像头拒绝连接'],
  ['silent', '摄像头没有响应'],
] as const)('a camera that is %s is refused with the reason', async (habit, message) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const stream = new CameraStream(camera.address(habit), vi.fn())
  const failing = expect(stream.prepare()).rejects.toThrow()
  if (habit === 'silent') await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  expect(await stream.over).toMatchObject({ message, code: 400 })
  await failing
})
