/*
 * Checks when a page may be left, on the real page stack with fake timers. Each test starts with
 * inbox below list and puts the form on top; the outcome is read from the top route or from
 * `backKeyHeld`.
 */
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { backKeyHeld } from '@/platform/dialogs'
import {
  configurePages,
  navigateBack,
  navigateTo,
  pageKey,
  pressBack,
  reLaunch,
  stayDuring,
  topPage,
  useLeave,
  type Page,
} from '.'

/**
 * The page is opened before the mount, because `useLeave` finds it under `pageKey`.
 */
function openForm(): ReturnType<typeof useLeave> {
  navigateTo('form')
  let leave!: ReturnType<typeof useLeave>
  createApp({
    setup() {
      leave = useLeave()
      return () => null
    },
  })
    .provide(pageKey, topPage.value as Page)
    .mount(document.createElement('div'))
  return leave
}

/** Holds the page until this is called. */
function beginUpload() {
  let finish!: () => void
  const done = stayDuring(() => new Promise<void>((resolve) => (finish = resolve)))
  return () => (finish(), done)
}

const wait = (time: number) => vi.advanceTimersByTimeAsync(time)
const shown = () => topPage.value?.route

beforeEach(() => {
  vi.useFakeTimers()
  configurePages({ routes: { inbox: {}, list: {}, form: {}, login: {} }, tabs: [], entry: '' })
  reLaunch('inbox')
  navigateTo('list')
})
afterEach(async () => {
  // What is held is released.
  await wait(2000)
  vi.useRealTimers()
})

test('a late way out waits for what has been begun on the page meanwhile, and is taken once', async () => {
  const leave = openForm()
  leave(500)
  const finishUpload = beginUpload()
  await wait(1000)
  expect(shown()).toBe('form')
  await finishUpload()
  // Ignored, since `leaving` stays set until the form shows again; a way taken twice would end at
  // inbox.
  leave(500)
  await wait(1000)
  expect(shown()).toBe('list')
})

test('another page that has come on top ends it', async () => {
  const leave = openForm()
  leave(500)
  const finishUpload = beginUpload()
  await wait(1000)
  // The timer ran out at 500 while the form was held, so the way out waits for one change. Login
  // is that change and uses it up.
  navigateTo('login')
  await finishUpload()
  navigateBack()
  await wait(1000)
  expect(shown()).toBe('form')
})

test('a press of the back key on a page that is about to close takes the way that it was going', async () => {
  const leave = openForm()
  leave(500, () => navigateBack(2))
  // Runs the stored way at once, two pages down; the timer at 500 then finds another page on top
  // and does nothing.
  pressBack()
  expect(shown()).toBe('inbox')
  await wait(1000)
  expect(shown()).toBe('inbox')
})

test.each([
  ['by itself', () => navigateBack(), true],
  ['by a press', pressBack, false],
])('the back key rests as long as a page that was closed %s asks for', async (_, close, rests) => {
  navigateTo('form')
  await wait(2000)
  close()
  // Counted from the closing, the upload ends at 100 and holds the key until 450. At 600 only the
  // hold of 1000 can be left, and at 1100 neither.
  await wait(100)
  await beginUpload()()
  await wait(500)
  expect(backKeyHeld.value).toBe(rests)
  await wait(500)
  expect(backKeyHeld.value).toBe(false)
})
