import { expect, test } from 'vitest'
import { tooNewInScript, tooNewInStyles } from './too-new.mjs'

test.each([
  ['pages.at(-1); pages?.findLast(seen)', ['.at()', '.findLast()']],
  ['const moment = { at: 1 }; moment.at; queue.take(); text.replaceAll(a, b)', []],
  ['Object.hasOwn(a, b); AbortSignal.timeout(5)', ['Object.hasOwn', 'AbortSignal.timeout']],
  ['structuredClone(a); new window.BroadcastChannel(b)', ['structuredClone', 'window.BroadcastChannel']],
  ['import { structuredClone } from "own"; structuredClone(a)', []],
  ['navigator.locks.request(); dialog.showModal()', ['navigator.locks', '.showModal()']],
  ['navigator.locks?.request(); dialog.showModal?.()', []],
  ['/(?<=a)b/', ['look-behind']],
  ['new RegExp(`(?<!${a})b`, "v")', ['pattern flag v', 'look-behind']],
  ['/(?<name>a)(?=b)(?:c)/u', []],
])('script: %s', (code, found) => expect(tooNewInScript(code)).toEqual(found))

test.each([
  ['a:has(b):not(:is(c)) { inset: 0; aspect-ratio: 1 }', [':has']],
  [
    'a { scale: 2; overflow: clip; color: color-mix(in srgb, red, blue) }',
    ['scale', 'overflow: clip', 'color-mix()'],
  ],
  ['a { height: 100dvh } @container (width > 1px) {}', ['dvh', '@container']],
  ['a { user-select: none }', ['user-select']],
  ['a { height: 100vh; height: 100dvh; -webkit-user-select: none; user-select: none }', []],
  ['@supports selector(:has(*)) { a:has(b) { color: red } }', []],
])('styles: %s', (css, found) => expect(tooNewInStyles(css).map(({ feature }) => feature)).toEqual(found))
