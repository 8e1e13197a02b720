import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { configurePages, navigateTo, pageKey, reLaunch, stayDuring, topPage, useLeave, type Page } from '.'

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

const wait = (time: number) => vi.advanceTimersByTimeAsync(time)
const shown = () => topPage.value?.route

beforeEach(() => {
  vi.useFakeTimers()
  configurePages({ routes: { list: {}, form: {} }, tabs: [], entry: '' })
  reLaunch('list')
})
afterEach(() => void vi.useRealTimers())

test('a page is left once, and nobody is thrown out of what has been begun on it meanwhile', async () => {
  const leave = openForm()
  leave(500)
  const upload = stayDuring(() => wait(2000))
  await upload
  expect(shown()).toBe('form')
  leave(500)
  leave(500)
  await wait(500)
  expect(shown()).toBe('list')

  const leaveAgain = openForm()
  leaveAgain(500)
  await stayDuring(() => wait(100))
  leaveAgain(500)
  await wait(400)
  expect(shown()).toBe('list')
})
