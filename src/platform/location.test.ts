/*
 * Drives the search for the phone's place on a fake clock, against a pretended phone whose state
 * changes through `become`. What that phone tells enters the track by the callbacks given to
 * `watchPosition`, and is read back as places, obstacles and the number of searches. The location
 * module keeps its state from one test to the next, so the setup moves the date on and the
 * teardown lets the search run out.
 */
import { afterEach, beforeEach, expect, test, vi, type MockInstance } from 'vitest'
import { plugInPhone, type PhoneState } from '../../tests/phone'
import { now } from './clock'
import { followPlace, obstacleToPlace, placeAt, presentPlace, seekAgain, seekPlace } from './location'

const [second, minute] = [1000, 60_000]
const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
const become = (news: Partial<PhoneState>) => window.phone.become(news)
const present = () => now().getTime()
const latitudeAt = (moment: number) => placeAt(moment)?.latitude.toFixed(1)

let day = 0
let search: MockInstance<Geolocation['watchPosition']>
let release: (() => void) | undefined

const seek = () => (release = seekPlace())
function rest() {
  release?.()
  // `afterEach` rests once more after a test that has already done so; a second release would take
  // `seekers` to -1, and the next seeker would count as none.
  release = undefined
}

beforeEach(() => {
  // A day later than the test before, so that fixes still in the track lie outside the five
  // minutes for which they count.
  vi.useFakeTimers({ now: new Date(2026, 4, ++day, 9) })
  sessionStorage.clear()
  plugInPhone()
  search = vi.spyOn(navigator.geolocation, 'watchPosition')
})
afterEach(async () => {
  rest()
  // The minute must pass on the fake clock, or `end` would not run and the next test would inherit
  // this search.
  await pass(minute)
  vi.useRealTimers()
})

test('a cold receiver gets the time that it needs, and the search rests when nobody has needed it for a minute', async () => {
  become({ finds: false })
  seek()
  await pass(40 * second)
  expect(obstacleToPlace.value).toBe('slow')
  seekAgain()
  expect(obstacleToPlace.value).toBeUndefined()
  await pass(40 * second)
  expect(obstacleToPlace.value).toBe('slow')
  // The camera, or a list to choose from.
  rest()
  // Ten seconds short of the minute's pause, so `seek` cancels it and the same search goes on.
  await pass(50 * second)
  seek()
  become({ finds: true })
  expect(presentPlace()).toEqual({ latitude: 26.09673, longitude: 104.202219 })
  expect(obstacleToPlace.value).toBeUndefined()
  expect(search).toHaveBeenCalledTimes(1)

  rest()
  await pass(2 * minute)
  become({ latitude: 27 })
  expect(latitudeAt(present())).toBe('26.1')
})

test('a search is begun anew when it has fallen silent, and when the app comes back to the front', async () => {
  seek()
  await pass(second)
  become({ finds: false })
  // Renewal comes four minutes after the only fix; the new search has told nothing, so it sets no
  // further renewal.
  await pass(10 * minute)
  // What has told nothing yet is left alone.
  expect(search).toHaveBeenCalledTimes(2)
  become({ sleeps: true })
  become({ sleeps: false })
  expect(search).toHaveBeenCalledTimes(3)
})

test('the place of a moment comes from then, and a good fix soon after counts more than a bad one at once', async () => {
  become({ accuracy: 2000 })
  seek()
  const taken = present()
  const told = vi.fn()
  void followPlace(taken, ({ latitude }) => told(latitude.toFixed(1)))
  await pass(second)
  become({ finds: false })
  await pass(30 * second)
  // About 31 seconds late, this fix is off by 10 + 31 × 5 = 165 metres, against some 2000 for the
  // first.
  become({ latitude: 26.2, accuracy: 10, finds: true })
  expect(told.mock.calls).toEqual([['26.1'], ['26.2']])

  become({ sleeps: true, latitude: 27, finds: false })
  // No timer runs while it sleeps.
  vi.setSystemTime(present() + 30 * minute)
  become({ sleeps: false })
  expect(presentPlace()).toBeUndefined()
  become({ finds: true })
  expect(told).toHaveBeenCalledTimes(2)
  expect([present() - 10 * minute, present()].map(latitudeAt)).toEqual([undefined, '27.0'])
})

test('an upload waits for a place that is newer than its photo, and for three seconds at most', async () => {
  seek()
  await pass(minute / 2)
  const wait = async (news: Partial<PhoneState>, after: number) => {
    become({ finds: false })
    // Makes the last fix older than the photo; at the same millisecond it would settle the wait at
    // once.
    await pass(10)
    const taken = present()
    const sent = followPlace(taken, () => {}).then(() => present() - taken)
    await pass(after)
    become(news)
    await pass(5 * second)
    return sent
  }
  expect(await wait({ finds: true }, second)).toBe(second)
  expect(await wait({ finds: true }, 4 * second)).toBe(3 * second)
  expect(await wait({ refused: true }, 0)).toBe(0)
})

test('neither what the phone remembers nor a clock that is set back makes an old place new', async () => {
  const tell = async (latitude: number, timestamp: number) => {
    await pass(second)
    const coords = { latitude, longitude: 104.2, accuracy: 10 }
    search.mock.lastCall![0]({ coords, timestamp } as GeolocationPosition)
    return latitudeAt(present())
  }
  become({ finds: false })
  seek()
  // Some phones tell it more than once, and others first that they know nothing.
  const remembered = present() - 20 * minute
  expect(await tell(26.1, remembered)).toBeUndefined()
  expect(await tell(26.1, remembered)).toBeUndefined()
  search.mock.lastCall![1]!({ code: 2 } as GeolocationPositionError)
  expect(await tell(26.2, remembered + minute)).toBeUndefined()
  expect(await tell(26.3, present())).toBe('26.3')

  // It was found before the phone fell asleep on the way.
  const found = present()
  await pass(30 * minute)
  expect(await tell(26.4, found)).toBeUndefined()

  // The satellites' clock may be far behind the phone's.
  await tell(26.5, present() - 20 * minute)
  // Both timestamps are 20 minutes old, but they advance one second while the phone's clock does
  // too, so the second counts as present.
  expect(await tell(26.5, present() - 20 * minute)).toBe('26.5')

  become({ sleeps: true })
  await pass(60 * minute)
  // By the clock the last fix is now one minute old; only its `clockLead`, 59 minutes too high,
  // rules it out.
  vi.setSystemTime(present() - 59 * minute)
  expect(presentPlace()).toBeUndefined()
})
