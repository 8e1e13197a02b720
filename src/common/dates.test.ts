/*
 * Pins the texts that the date helpers write, with a settable clock in place of the real one, so
 * no result depends on the day of the run.
 */
import { expect, test, vi } from 'vitest'
import { dateUtils, getDate, getNowDate, getToday, setTime } from './dates'

let clock = 0
// Vitest lifts this above the imports; `clock` is read only when `now` runs, so a test can set it
// first.
vi.mock('@/platform/clock', () => ({ now: () => new Date(clock) }))

test('every part below ten has its leading zero', () => {
  clock = new Date(2024, 2, 7, 9, 5, 3).getTime()
  expect(getNowDate()).toBe('2024-03-07 09:05:03')
  expect(getToday()).toBe('2024-03-07')
})

test('the bounds of date pickers are texts, not calendar dates', () => {
  clock = new Date(2024, 1, 29).getTime()
  expect([getDate('start'), getDate('end'), getDate()]).toEqual(['1964-02-29', '2026-02-29', '2024-02-29'])
})

test.each([
  ['2024-03-07', '2024-03-09', 2],
  ['2024-03-07', '2024-03-07 23:59:59', 0],
  ['2024-03-09', '2024-03-07', -2],
])('from %s to %s', (from, to, days) => {
  expect(dateUtils.getDiffDays(from, to)).toBe(days)
})

test('times of records are shortened, and what is no time stays readable', () => {
  // The number 0 counts as empty here, not as 1970.
  const records = [{ at: '2024-03-07 09:05:03' }, { at: '' }, { at: 0 }, { at: '明天' }]
  expect(setTime(records, ['at']).map(({ at }) => at)).toEqual(['2024-03-07 09:05', '', '', '明天'])
})
