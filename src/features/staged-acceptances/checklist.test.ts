/*
 * Pins how a part's checklist maps to answer slots: their number, their order on the screen and
 * the refill from earlier JSON.
 */
import { expect, test } from 'vitest'
import { initRadio, sectionsOf } from './checklist'

// Part 4 has 8 fixed items and 2 written ones of two slots each, so 12; a part without a catalogue
// entry, like 9, still gets one.
test.each([
  ['1', 22],
  [2, 22],
  ['3', 16],
  ['4', 12],
  ['9', 1],
])('the checklist of part %s is sent in %i slots', (checkType, size) => {
  expect(initRadio(checkType)).toEqual(Array(size).fill(''))
})

test('items take their slots in the order of the screen, and a written one takes two', () => {
  const slots = sectionsOf('4').map(({ items }) => items.map(({ slot }) => slot))
  expect(slots).toEqual([
    [0, 1, 2, 3, 4],
    [5, 6, 7],
    [8, 10],
  ])
})

test('earlier answers come back, and damaged ones do no harm', () => {
  expect(initRadio('4', '["合理",null,"不合格"]').slice(0, 4)).toEqual(['合理', '', '不合格', ''])
  expect(initRadio('4', '["合')).toEqual(initRadio('4'))
})
