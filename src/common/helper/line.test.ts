import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { followUpload, isLineDead } from './line'

const video = 1_000_000
const kilobyte = 1000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000)

test('a video that the phone takes over at once is followed over a thin line until its answer', () => {
  const upload = followUpload()
  upload.move(video, video)
  const shares = [20, 60, 60, 20].map((seconds) => {
    pass(seconds)
    expect(isLineDead()).toBe(false)
    return Math.round(upload.share() * 10) / 10
  })
  expect(shares).toEqual([0.1, 0.5, 0.8, 1])
  upload.end(true)

  // The next one on the same line is reckoned with what that has carried.
  const next = followUpload()
  next.move(video, video)
  pass(80)
  expect(next.share()).toBeCloseTo(0.5)
  next.end(false)
})

test('a line is given up after a minute on which nothing moves, and not for a small file earlier than for others', () => {
  const small = followUpload()
  small.move(10 * kilobyte, 10 * kilobyte)
  pass(50)
  expect(isLineDead()).toBe(false)
  pass(20)
  expect(isLineDead()).toBe(true)

  // Another upload has the same line before it.
  const large = followUpload()
  large.move(video, video)
  pass(300)
  expect(isLineDead()).toBe(false)
  pass(200)
  expect(isLineDead()).toBe(true)
  for (const upload of [small, large]) upload.end(false)
})

test('what a large file shows is what has left the phone', () => {
  const upload = followUpload()
  pass(10)
  upload.move(8 * video, 10 * video)
  expect(upload.share()).toBeCloseTo(0.6, 1)
  upload.end(false)
})
