/*
 * Feeds invented line figures to `Sizes` and `Rest` look by look, without timers or connections.
 * Each test keeps one object throughout, so every expectation builds on the looks before it and
 * their order matters.
 */
import { expect, test } from 'vitest'
import { Rest } from './rest'
import { Sizes } from './sizes'

const calm = { lost: 0, delay: 0.02, capacity: 300_000 }

test('large pictures come one by one, go at the first strain, and are tried again later', async () => {
  const sizes = new Sizes()
  const asked = [false, false, false]
  const look = async (times: number, ...arrivals: (typeof calm)[]) => {
    // These links are new at each call; only `asked` carries over. A place without figures gets
    // `calm`.
    const links = asked.map((_, place) => ({
      arrival: async () => arrivals[place] ?? calm,
      ask: (large: boolean) => void (asked[place] = large),
    }))
    for (let time = 0; time < times; time++) await sizes.look(links)
    return asked.filter(Boolean).length
  }
  const late = { ...calm, delay: 0.4 }
  const lossy = { ...calm, lost: 0.1 }
  expect(await look(1)).toBe(1)
  expect(await look(20)).toBe(3)
  // One of the others has a bad line.
  expect(await look(5, { ...late, ...lossy })).toBe(3)
  expect(await look(1, late, late)).toBe(0)
  expect(await look(8)).toBe(2)
  expect(await look(7)).toBe(2)
  expect(await look(1)).toBe(3)
  expect(await look(1, lossy, lossy, lossy)).toBe(0)
  // After the first strain 16 looks brought back all three; now 23 don't.
  expect(await look(8 + 15)).toBe(2)
})

test('a picture rests while the line is full without it, and is tried again less and less often', () => {
  const rest = new Rest()
  const full = { capacity: 30_000, delay: 0.8 }
  const look = (times: number, line: typeof full) =>
    Array.from({ length: times }, () => rest.look(line)).filter(Boolean).length
  // A short strain is what a phone gets over by itself.
  expect(look(7, full) + look(1, calm) + look(7, full)).toBe(0)
  expect(look(1, full)).toBe(1)
  // The fifteenth look ends the rest and already answers false, hence 14.
  expect(look(15 + 7, calm)).toBe(14)
  expect(look(8, full)).toBe(1)
  // The pause has doubled to 30, so the next look ends it.
  expect(look(29, calm)).toBe(29)
  expect(look(100, calm)).toBe(0)
})
