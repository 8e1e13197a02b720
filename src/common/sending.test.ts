/*
 * Drives `sendOnce` through real page changes, with a step whose answer the test gives by hand, so
 * that the page can be looked at while a way is still open.
 */
import { expect, test, vi } from 'vitest'
import {
  configurePages,
  isHeld,
  navigateBack,
  navigateTo,
  pressBack,
  reLaunch,
  topPage,
} from '@/platform/pages'
import { sendOnce } from './sending'

configurePages({ routes: { list: {}, form: {} }, tabs: [], entry: 'list' })

function openForm() {
  reLaunch('list')
  navigateTo('form')
  return sendOnce()
}

/** A step that waits for its answer. */
function question() {
  let answer!: (agreed: boolean) => void
  const answered = new Promise<boolean>((resolve) => (answer = resolve))
  return { ask: () => answered, answer }
}

test('the way is held from its first step to its last, and taken once', async () => {
  const once = openForm()
  const send = vi.fn()
  const { ask, answer } = question()
  const declined = once(ask, send)
  // The first step is still waiting: going back leaves the form on top, and a second tap gets
  // false without running its step.
  pressBack()
  expect([isHeld.value, topPage.value?.route]).toEqual([true, 'form'])
  expect(await once(send)).toBe(false)
  answer(false)
  expect([await declined, isHeld.value]).toEqual([false, false])

  await expect(once(() => Promise.reject(new Error('no answer')))).rejects.toThrow('no answer')
  // A rejected way can be taken again. The success after it keeps the guard closed, so `send` has
  // run once in all.
  expect([await once(send), await once(send)]).toEqual([true, false])
  expect(send).toHaveBeenCalledOnce()
})

test('a page that has gone takes no further step, and holds no other', async () => {
  const once = openForm()
  const send = vi.fn()
  const { ask, answer } = question()
  const sent = once(ask, send)
  navigateBack()
  expect(isHeld.value).toBe(false)
  // Agreement comes too late: `goThrough` compares the top page before each step, so `send` is
  // skipped.
  answer(true)
  expect(await sent).toBe(false)
  expect(send).not.toHaveBeenCalled()
})
