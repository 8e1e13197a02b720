import { expect, test, vi } from 'vitest'
import { findPlace } from './location'

const [denied, unavailable] = [1, 2].map((code) => ({ code, PERMISSION_DENIED: 1 }))

test('the mobile network tells the place where no satellite is in sight', async () => {
  const getCurrentPosition = vi.fn<Geolocation['getCurrentPosition']>()
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition } })
  const fail = (error: object) =>
    getCurrentPosition.mockImplementationOnce((_, reject) => reject?.(error as GeolocationPositionError))

  fail(unavailable)
  getCurrentPosition.mockImplementationOnce((found) =>
    found({ coords: { latitude: 26.1, longitude: 104.2 } } as GeolocationPosition),
  )
  await expect(findPlace()).resolves.toEqual({ latitude: 26.09673, longitude: 104.202219 })

  fail(denied)
  await expect(findPlace()).rejects.toBe(denied)
})

test('a phone that never answers is not waited for without end', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => undefined } })
  const unknown = expect(findPlace()).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(35_000)
  await unknown
  vi.useRealTimers()
})
