import { createApp, reactive, type App } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { passes } from '@/common/checks'
import type { Place } from '@/platform/location'
import { hideToast, shownTexts } from '@/platform/dialogs'
import {
  configurePages,
  navigateBack,
  navigateTo,
  pageKey,
  reLaunch,
  stayDuring,
  topPage,
  type Page,
} from '@/platform/pages'
import { usePosition, type PositionOptions } from '.'
import { useDistanceCheck } from './distance-check'
import { useWrittenPosition } from './stamp'

const phone = vi.hoisted(() => ({
  findPlace: vi.fn<() => Promise<Place>>(),
  addressOf: vi.fn<() => Promise<string>>(),
}))
vi.mock('@/platform/location', () => phone)
const requestParam = vi.hoisted(() => vi.fn(() => Promise.resolve({ outdis: true })))
vi.mock('@/common/helper', async (usual) => ({ ...(await usual<object>()), requestParam }))

const office = { latitude: 26.1, longitude: 104.2 }
const site = { latitude: 27.1, longitude: 104.2 }

const moment = () => vi.advanceTimersByTimeAsync(10)

/** The phone tells where it is as soon as this is called, or fails to tell. */
function hold() {
  let tell: (place?: Place) => void = () => {}
  phone.findPlace.mockImplementationOnce(
    () =>
      new Promise((resolve, reject) => (tell = (place) => (place ? resolve(place) : reject(new Error())))),
  )
  return (place?: Place) => {
    tell(place)
    return moment()
  }
}

let shown: App | undefined

const openForm = (options?: PositionOptions) => openWith(() => usePosition(options))

async function openWith<T>(use: () => T): Promise<T> {
  navigateTo('form')
  const used = new Promise<T>((resolve) => {
    shown = createApp({
      setup() {
        resolve(use())
        return () => null
      },
    })
  })
  shown!.provide(pageKey, topPage.value as Page).mount(document.createElement('div'))
  await moment()
  return used
}

/** The user looks at another page, and comes back. */
async function lookAway(time = 0): Promise<void> {
  navigateTo('album')
  await vi.advanceTimersByTimeAsync(time)
  navigateBack()
  await moment()
}

beforeEach(() => {
  vi.useFakeTimers()
  configurePages({ routes: { inbox: {}, form: {}, album: {} }, tabs: [], entry: '' })
  reLaunch('inbox')
  hideToast()
  phone.findPlace.mockReset().mockRejectedValue(new Error('no position'))
  phone.addressOf.mockReset().mockResolvedValue('')
})
afterEach(() => {
  shown?.unmount()
  vi.useRealTimers()
})

test('each time that a page comes into sight it has the newest position, and keeps it when there is no other', async () => {
  const [first, second] = [hold(), hold()]
  const position = await openForm()
  await lookAway()
  await second(site)
  await first(office)
  expect(position.place).toEqual(site)
  await lookAway()
  expect(position.place).toEqual(site)
})

test.each([
  ['what was captured', false, 'form'],
  ['nothing', true, 'inbox'],
  ['what is being sent', true, 'form', () => new Promise(() => {})],
])('a page that can do nothing without a position stays with %s', async (_, isEmpty, route, send?) => {
  const tell = hold()
  await openForm({ neededBy: () => ({ hasEntries: () => Promise.resolve(!isEmpty) }) })
  if (send) void stayDuring(send)
  await tell()
  expect(topPage.value?.route).toBe(route)
})

const form = { hasEntries: () => Promise.resolve(true) }
const minute = 60_000

test.each<[string, PositionOptions, sent: string]>([
  ['tells a position that it needs', { neededBy: () => form, told: () => true }, '--- ++ -+'],
  ['tells a position if there is one', { told: () => true }, '-++ ++ -+'],
  ['tells none', { neededBy: () => form }, '+++ ++ ++'],
])('a form that %s waits for the phone while its user may be elsewhere', async (_, options, expected) => {
  let sent = ''
  const look = () => (sent += passes({}, []) ? '+' : '-')

  const fail = hold()
  await openForm(options)
  look()
  await fail()
  look()
  const tell = hold()
  await lookAway(minute)
  look()
  await tell(office)

  // Who takes photos after a long time on the form is still there, however long the phone takes for each.
  sent += ' '
  await vi.advanceTimersByTimeAsync(10 * minute)
  for (let photo = 0; photo < 2; photo++) {
    hold()
    await lookAway(minute)
    look()
  }

  sent += ' '
  const failOnSite = hold()
  await lookAway(10 * minute)
  look()
  // The last place counts when there is no other.
  await failOnSite()
  look()
  expect(sent).toBe(expected)
})

test.each([
  ['measures from the place that the phone finds then', 0, office],
  ['measures from the next one after a long way', 10 * minute, undefined],
])('who looks away while the phone searches %s', async (_, time, from) => {
  const tell = hold()
  const check = await openWith(useDistanceCheck)
  void check.run('1')
  hold()
  await lookAway(time)
  await tell(office)
  expect(check.result).toEqual(from && { ...from, outdis: 1 })
})

test.each([
  ['takes the address of the former one along', '', ['办公室', '办公室', '']],
  ['leaves an address alone that was typed where there was none', '北山顶', ['北山顶', '北山顶', '北山顶']],
])('a new place %s', async (_, address, expected) => {
  const record = reactive({ latitude: '', longitude: '', address })
  const source = { record, preset: (fill: (arrived: typeof record) => unknown) => fill(record) }
  phone.addressOf.mockResolvedValueOnce('办公室')
  const shownAddresses: string[] = []
  const [tell, ...others] = [hold(), hold(), hold()]
  await openWith(() => useWrittenPosition(source, { addressed: true }))
  await tell(office)
  shownAddresses.push(record.address)
  for (const [index, place] of [{ ...office, longitude: 104.2004 }, site].entries()) {
    await lookAway()
    await others[index](place)
    expect(record).toMatchObject(place)
    shownAddresses.push(record.address)
  }
  expect(shownAddresses).toEqual(expected)
})

test('nobody hears over another page that there is no position, nor is thrown out of it', async () => {
  const tell = hold()
  await openForm({ neededBy: () => ({ hasEntries: () => Promise.resolve(false) }) })
  navigateTo('album')
  await tell()
  expect(shownTexts.toast).toBe('')
  expect(topPage.value?.route).toBe('album')
})

test('a capture waits three seconds for its place, goes with one that is still good, and hears of a later one', async () => {
  const position = await openForm()
  const told = vi.fn()
  const tell = hold()
  const taken = position.here(told)
  await tell(office)
  await taken
  expect(told.mock.calls).toEqual([[office]])

  const tellLate = hold()
  const next = position.here(told)
  await vi.advanceTimersByTimeAsync(3000)
  await next
  expect(told.mock.calls).toEqual([[office], [office]])
  await tellLate(site)
  expect(told.mock.calls.slice(2)).toEqual([[site]])

  hold()
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  const last = position.here(told)
  await vi.advanceTimersByTimeAsync(3000)
  await last
  expect(told).toHaveBeenCalledTimes(3)
})
