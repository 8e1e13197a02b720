import { expect, test } from 'vitest'
import { Sizes } from './sizes'

const calm = { lost: 0, delay: 0.02 }

test('large pictures come one by one, go at the first strain, and are tried again later', async () => {
  const sizes = new Sizes()
  const asked = [false, false, false]
  const look = async (times: number, ...arrivals: (typeof calm)[]) => {
    const links = asked.map((_, place) => ({
      arrival: async () => arrivals[place] ?? calm,
      ask: (large: boolean) => void (asked[place] = large),
    }))
    for (let time = 0; time < times; time++) await sizes.look(links)
    return asked.filter(Boolean).length
  }
  const late = { lost: 0, delay: 0.4 }
  const lossy = { lost: 0.1, delay: 0.02 }
  expect(await look(1)).toBe(1)
  expect(await look(20)).toBe(3)
  // One of the others has a bad line.
  expect(await look(5, { ...late, ...lossy })).toBe(3)
  expect(await look(1, late, late)).toBe(0)
  expect(await look(8)).toBe(2)
  expect(await look(7)).toBe(2)
  expect(await look(1)).toBe(3)
  expect(await look(1, lossy, lossy, lossy)).toBe(0)
  expect(await look(8 + 15)).toBe(2)
})
