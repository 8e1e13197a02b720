/*
 * Pins where a tap on a meeting leads, for its creator and for others, and which title a kind
 * gets.
 */
import { expect, test } from 'vitest'
import type { MeetingRow } from '@/blocks/meetings/lists'
import { getTypeName, tapOnMeeting, tapOnRemoteCheck } from './lists'

/**
 * The cast is enough because the tap functions read just these two properties.
 */
const row = (checkType: number | string, status: string) => ({ checkType, status }) as MeetingRow
const unknownKind = { tell: '类型不匹配' }
const page = (number: string) => ({ open: `pages/task/videofom/videoreport_${number}_handle` })

// Kind 5 in status '1' shows the order of the tests: others enter before the kind is looked up,
// while the creator is told it does not match.
test.each([
  // kind, status, its creator taps, somebody else taps
  [1, '0', page('one'), 'enter'],
  ['1', '1', page('one'), 'enter'],
  [1, '2', page('one'), page('one')],
  [2, '1', page('two'), 'enter'],
  [3, '2', page('three'), page('three')],
  [4, '0', page('four'), 'enter'],
  [5, '1', unknownKind, 'enter'],
  [7, '2', unknownKind, unknownKind],
])('a survey or acceptance of kind %s in status %s', (kind, status, creator, other) => {
  expect(tapOnMeeting(row(kind, status), true)).toEqual(creator)
  expect(tapOnMeeting(row(kind, status), false)).toEqual(other)
})

// Status '2' changes nothing here: others still enter.
test.each([
  [5, '0', page('five'), 'enter'],
  ['5', '2', page('five'), 'enter'],
  [4, '1', unknownKind, 'enter'],
])('a remote check of kind %s in status %s', (kind, status, creator, other) => {
  expect(tapOnRemoteCheck(row(kind, status), true)).toEqual(creator)
  expect(tapOnRemoteCheck(row(kind, status), false)).toEqual(other)
})

test('a room without a kind of its own has a title too', () => {
  // '4' finds its title like a number would; 12 has none and gets the fallback.
  expect([1, '4', 12].map(getTypeName)).toEqual(['视频查勘', '现场交付验收', '视频连线'])
})
