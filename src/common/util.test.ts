/*
 * Checks the small helpers on values, mostly as two lists, one that a check must accept and one
 * that it must turn down.
 */
import { expect, test } from 'vitest'
import {
  getUuid,
  isEmpty,
  isStrongPassword,
  isValidateIdNo,
  isValidateMobile,
  parseList,
  same,
  sqlvalid,
} from './util'

/**
 * Collects the values that are judged wrongly, so a failure names them instead of just saying
 * false.
 */
function cases<T>(check: (value: T) => boolean, right: T[], wrong: T[]) {
  expect(right.filter((value) => !check(value))).toEqual([])
  expect(wrong.filter((value) => check(value))).toEqual([])
}

// The words are found inside others and in either case: "DISCOUNTS" holds "count", "executive"
// holds "exec".
test('texts that must not reach a query', () => {
  cases(
    sqlvalid,
    ['', undefined, null, 0, false, 42, '白沙村北', '青坪-2期'],
    ["O'Neil", 'DISCOUNTS', 'a=b', '50%', '"', 'a;b', '<b>', 'executive', 'Select'],
  )
})

test('mobile numbers', () => {
  cases(
    isValidateMobile,
    ['13800138000', '19912345678'],
    ['12800138000', '+8613800138000', '1380013800', '138001380001', ''],
  )
})

// For the first number the weighted sum is 167, and 167 % 11 = 2 picks "X"; the same digits ending
// in 1 fail.
test('resident ID numbers', () => {
  cases(
    isValidateIdNo,
    ['11010519491231002X', '11010519491231002x', '440524188001010014'],
    ['110105194912310021', '99010519491231002X', '1101051949123100', '', undefined],
  )
})

// "Demo@20" has only 7 characters, and "+" is not among the signs that count.
test('the password rule asks for every kind of character', () => {
  cases(
    isStrongPassword,
    ['Demo@2026', 'aB3?aB3?', '长aB3-567'],
    ['Demo@20', 'demo@2026', 'DEMO@2026', 'Demo@demo', 'Demo 2026', 'Demo+2026'],
  )
})

test('emptiness', () => {
  cases(isEmpty, [undefined, null, '', 0, false, []], ['0', ' ', 1, [0], {}])
})

test('codes are the same as text and as number, and nothing is the same as the empty text', () => {
  expect([same(4, '4'), same('', undefined), same('04', 4)]).toEqual([true, true, false])
})

test('a new id has the form of a random UUID', () => {
  expect(getUuid()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/)
})

// An object parses but is no list; null is read as the empty text, which doesn't parse.
test('a list is read from its JSON text, and a damaged text holds none', () => {
  expect(['["a"]', '{"a":1}', '["a"', '', null].map(parseList)).toEqual([['a'], [], [], [], []])
})
