/*
 * Checks on a faked clock how far an upload is reckoned to be and when its line is given up. The
 * tests report with `move` what the phone has taken over, let seconds pass and look at the result.
 * Uploads under way are shared by the module, so each test ends its own; a leftover would weigh on
 * the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { followUpload, isLineDead } from './line'

const video = 1_000_000
const kilobyte = 1000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Lets time pass under the eyes of the app; true when it gives the line up. */
function pass(seconds: number): boolean {
  let isDead = false
  for (let second = 0; second < seconds; second++) {
    // One look a second: a jump of more than ten seconds would count as sleep and start the pause
    // afresh.
    vi.advanceTimersByTime(1000)
    isDead = isLineDead()
  }
  return isDead
}

test('a video that the phone takes over at once is followed over a thin line until its answer', () => {
  const upload = followUpload()
  upload.move(video, video)
  const shares = [20, 60, 60, 20].map((seconds) => {
    expect(pass(seconds)).toBe(false)
    return Math.round(upload.share() * 10) / 10
  })
  // At 6 bytes a millisecond, 20, 80, 140 and 160 seconds carry 0.12, 0.48, 0.84 and 0.96 of the
  // video.
  expect(shares).toEqual([0.1, 0.5, 0.8, 1])
  upload.end(true)

  // The next one on the same line is reckoned with what that has carried.
  const next = followUpload()
  next.move(video, video)
  pass(80)
  // The first took 160 seconds, so 6.25 bytes a millisecond; the thin pace would give 0.48 here.
  expect(next.share()).toBeCloseTo(0.5)
  next.end(false)
})

test('a line is given up after a minute on which nothing moves, or when a thin one would have carried it', () => {
  const small = followUpload()
  small.move(10 * kilobyte, 10 * kilobyte)
  expect(pass(55)).toBe(false)
  // The limit is a minute plus 10,000 / 6 milliseconds, about 61.7 seconds.
  expect(pass(10)).toBe(true)

  // Another upload has the same line before it.
  const large = followUpload()
  large.move(video, video)
  expect(pass(200)).toBe(false)
  // The bytes of both count: a minute plus 1,010,000 / 6 milliseconds is about 228 seconds.
  expect(pass(40)).toBe(true)
  for (const upload of [small, large]) upload.end(false)
})

test('an upload is not given up because the phone had put the app aside', () => {
  const upload = followUpload()
  upload.move(10 * kilobyte, 10 * kilobyte)
  vi.advanceTimersByTime(10 * 60_000)
  expect(pass(55)).toBe(false)
  upload.end(false)
})

test('what has been told of an upload stands when another one joins it', () => {
  const upload = followUpload()
  upload.move(video, video)
  pass(80)
  const told = upload.share()
  const other = followUpload()
  expect(upload.share()).toBe(told)
  for (const one of [upload, other]) one.end(false)
})

test('what a large file shows is what has left the phone', () => {
  const upload = followUpload()
  pass(10)
  upload.move(8 * video, 10 * video)
  // 8,000,000 bytes less the buffer of 2,097,152 leave 0.59 of the file.
  expect(upload.share()).toBeCloseTo(0.6, 1)
  upload.end(false)
})
