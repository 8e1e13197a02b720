/*
 * Checks `kilometresBetween` for moves of a hundredth of a degree, for no move, and for unreadable
 * or empty coordinates.
 */
import { expect, test } from 'vitest'
import { kilometresBetween } from './distance'

test.each([
  ['30.01', '104', 1.1132],
  ['30', '104.01', 0.9641],
  ['30', '104', 0],
  ['三十', '104', NaN],
  ['', '', NaN],
])('from 30, 104 to %s, %s it is %d km', (latitude, longitude, distance) => {
  expect(kilometresBetween({ latitude: '30', longitude: '104' }, { latitude, longitude })).toBe(distance)
})
