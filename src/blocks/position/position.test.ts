/*
 * Runs the position composables as a page would, in a mounted Vue app, against a simulated phone,
 * a fake clock and mocked requests. A test opens a page, changes the phone, lets time pass, and
 * then looks at the record, the toasts, the top page or the requests made. The tests share phone,
 * page stack and mocks; these are set up anew before each test, except that the calls of
 * `requestParam` add up, so they are counted from the length at a test's start.
 */
import { createApp, reactive, ref, type App } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { plugInPhone, type PhoneState } from '../../../tests/phone'
import { passes } from '@/common/checks'
import { forgetEmptied, noteEntered } from '@/common/filled'
import { RequestFailure } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
import { seekAgain, type Place } from '@/platform/location'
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
import { useStamp, useWrittenPosition } from './stamp'

/**
 * The `vi.mock` factories run before the imports, so what they use is hoisted too. By default
 * latitude 27.1 is above 27 and becomes `outdis` 1; the office, at about 26.1, becomes 2.
 */
const requests = vi.hoisted(() => ({
  addressOf: vi.fn<(place: Place) => Promise<string>>(),
  requestParam: vi.fn((_: string, { latitude }: { latitude: number }): Promise<object> =>
    Promise.resolve({ outdis: latitude > 27 }),
  ),
}))
const showToast = vi.hoisted(() => vi.fn())
vi.mock('@/common/map-service', () => ({ addressOf: requests.addressOf }))
vi.mock('@/common/helper', async (usual) => ({
  ...(await usual<object>()),
  requestParam: requests.requestParam,
  showToast,
}))

/** The phone starts in the office. */
const site = { latitude: 27.1 }
const [second, minute] = [1000, 60_000]
/**
 * The async variant lets promise callbacks run between the timers; the watchers and awaited
 * answers under test need that.
 */
const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
const become = (news: Partial<PhoneState>) => (window.phone.become(news), pass(10))

/** The phone sleeps on the way, and needs a while to find its new place. */
async function drive(news: Partial<PhoneState>): Promise<void> {
  await become({ sleeps: true })
  // After half an hour the former place no longer counts as present, though `position.place` still
  // holds it.
  await pass(30 * minute)
  await become({ ...news, sleeps: false, finds: false })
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
  // `topPage` is the form only because `navigateTo` came first, and the key must be provided
  // before mounting, since setup reads the page.
  shown!.provide(pageKey, topPage.value as Page).mount(document.createElement('div'))
  await pass(10)
  return used
}

let day = 0

beforeEach(() => {
  // Each test starts at nine, a day later than the one before, so time doesn't run backwards
  // between tests.
  vi.useFakeTimers({ now: new Date(2026, 4, ++day, 9) })
  sessionStorage.clear()
  plugInPhone()
  configurePages({ routes: { inbox: {}, form: {}, album: {} }, tabs: [], entry: '' })
  reLaunch('inbox')
  showToast.mockReset()
  requests.addressOf.mockReset().mockResolvedValue('')
})
afterEach(async () => {
  shown?.unmount()
  // After unmounting, timers that still run, such as the 30-second pause between two questions for
  // an address, end on the fake clock.
  await pass(minute)
  vi.useRealTimers()
})

const emptyForm = { hasEntries: () => Promise.resolve(false) }
const filledForm = { hasEntries: () => Promise.resolve(true) }

// The last column makes the page busy: a promise that doesn't settle holds it, or a dialog stays
// open.
test.each([
  ['what was captured', filledForm, 'form'],
  ['nothing', emptyForm, 'inbox'],
  ['what is being sent', emptyForm, 'form', () => stayDuring(() => new Promise(() => {}))],
  ['a question', emptyForm, 'form', () => askUser('确定吗？').catch(() => {})],
])('a page that can do nothing without a position stays with %s', async (_, form, route, begin?) => {
  window.phone.become({ finds: false })
  await openForm({ neededBy: () => form })
  void begin?.()
  // However long the phone searches, that closes nothing.
  await pass(5 * minute)
  // Slowness only shows a toast; `tellOf` leaves the page for a refusal alone, and then only if
  // the form has no entries and nothing is busy.
  expect(topPage.value?.route).toBe('form')
  await become({ refused: true })
  expect(showToast).toHaveBeenLastCalledWith('请打开定位或授权定位权限')
  expect(topPage.value?.route).toBe(route)
})

test('nobody hears over another page that there is no position, nor is thrown out of it', async () => {
  window.phone.become({ finds: false })
  await openForm({ neededBy: () => emptyForm })
  navigateTo('album')
  await become({ refused: true })
  expect(showToast).not.toHaveBeenCalled()
  expect(topPage.value?.route).toBe('album')
})

test('who has refused the position hears that once when the page opens, and once after the camera', async () => {
  window.phone.become({ refused: true })
  const position = await openForm()
  expect(showToast).toHaveBeenCalledTimes(1)
  // Sleeping takes the page out of sight, which clears the obstacle its watcher sees. On waking
  // the refusal is a change again and is told a second time.
  await become({ sleeps: true })
  await become({ sleeps: false })
  expect(showToast).toHaveBeenCalledTimes(2)
  expect(position.place).toBeUndefined()
})

// In the expected strings + means that the form may be sent; spaces divide a first search, a place
// found and lost again, and a drive. Without `neededBy` a slow search ends the wait, hence -++;
// with it only a place does, hence ---. The drive begins a new visit, so both wait once more.
test.each<[string, PositionOptions, sent: string]>([
  ['tells a position that it needs', { neededBy: () => filledForm, told: () => true }, '--- ++ -+'],
  ['tells a position if there is one', { told: () => true }, '-++ ++ -+'],
  ['tells none', { neededBy: () => filledForm }, '+++ ++ ++'],
])('a form that %s waits for the phone while its user may be elsewhere', async (_, options, expected) => {
  let sent = ''
  const look = () => (sent += passes({}, []) ? '+' : '-')

  window.phone.become({ finds: false })
  await openForm(options)
  look()
  await pass(36 * second)
  look()
  // Who asks the phone once more has waited already.
  seekAgain()
  look()

  sent += ' '
  await become({ finds: true })
  look()
  await become({ finds: false })
  await pass(4 * minute)
  look()

  sent += ' '
  await drive(site)
  look()
  // The last place counts when there is no other.
  await pass(36 * second)
  look()
  expect(sent).toBe(expected)
})

test('a distance holds for the place from which it was measured; nobody is outside while the phone searches', async () => {
  const refusal = () => check.cameraRefusal('偏离站点')
  const check = await openWith(() => useDistanceCheck(() => '1'))
  expect([refusal(), check.result?.outdis]).toEqual(['偏离站点', 2])
  await drive(site)
  expect(refusal()).toContain('正在校验位置')
  await pass(36 * second)
  // The search is reported as slow by now, but the last place isn't present, so the distance stays
  // unknown instead of outside.
  expect(refusal()).toContain('正在校验位置')
  await become({ finds: true })
  expect([refusal(), check.result?.outdis]).toEqual(['', 1])

  // Who looks away and comes back has moved nowhere.
  const { length } = requests.requestParam.mock.calls
  navigateTo('album')
  await pass(10 * minute)
  navigateBack()
  await pass(second)
  expect(refusal()).toBe('')
  expect(requests.requestParam).toHaveBeenCalledTimes(length)
})

test('who has driven home is not let in for the site, however long the phone searches', async () => {
  window.phone.become(site)
  const check = await openWith(() => useDistanceCheck(() => '1'))
  expect(check.cameraRefusal('偏离站点')).toBe('')
  await drive({ latitude: 26.1 })
  await pass(36 * second)
  expect(check.cameraRefusal('偏离站点')).toContain('正在校验位置')
  await become({ finds: true })
  expect(check.cameraRefusal('偏离站点')).toBe('偏离站点')
})

test('a slow platform is asked once for a place, however often its user taps and walks about there', async () => {
  const { length } = requests.requestParam.mock.calls
  const slow = (_: string, { latitude }: { latitude: number }) =>
    new Promise<object>((answer) => setTimeout(() => answer({ outdis: latitude > 27 }), 5 * second))
  // One slow answer for the office and one for the site. The second question replaces the first,
  // whose late answer is then dropped.
  requests.requestParam.mockImplementationOnce(slow).mockImplementationOnce(slow)
  const check = await openWith(() => useDistanceCheck(() => '1'))
  await become(site)
  for (let step = 1; step <= 7; step++) {
    // Seven steps of 0.0002 degrees make 0.0014, about 0.16 km, which stays below the 0.2 km that
    // count as elsewhere.
    await become({ latitude: site.latitude + step * 0.0002 })
    check.cameraRefusal('偏离站点')
    await pass(second)
  }
  expect(check.result?.outdis).toBe(1)
  expect(requests.requestParam).toHaveBeenCalledTimes(length + 2)
})

test('who opens a page or taps hears that nothing can be measured; who drives on does not', async () => {
  const { length } = requests.requestParam.mock.calls
  const fail = () => Promise.reject(new RequestFailure('refused'))
  for (let question = 0; question < 4; question++) requests.requestParam.mockImplementationOnce(fail)
  const check = await openWith(() => useDistanceCheck(() => '1'))
  for (const latitude of [26.2, 26.3]) await become({ latitude })
  check.repeat()
  await pass(10)
  // The fifth argument of `requestParam` is `quietly`: false for the opening and for `repeat`,
  // true for the two moves.
  const areQuiet = () => requests.requestParam.mock.calls.slice(length).map((asked: unknown[]) => asked[4])
  expect(areQuiet()).toEqual([false, true, true, false])

  // Nor does a tap go unheard while the app is asking by itself.
  requests.requestParam.mockImplementationOnce(
    () => new Promise((_, reject) => setTimeout(() => reject(new RequestFailure('refused')), second)),
  )
  await become({ latitude: 26.4 })
  // The taps come while the quiet question is running, so they start none of their own. When it
  // fails, `measure` asks once more aloud: three taps, one further request.
  for (let tap = 0; tap < 3; tap++) check.repeat()
  await pass(second)
  expect(areQuiet().slice(4)).toEqual([true, false])
})

test('nothing is measured from where the phone was half an hour ago', async () => {
  const { length } = requests.requestParam.mock.calls
  let projectId: string | undefined
  const arrival = ref<string>()
  window.phone.become(site)
  const check = await openWith(() => useDistanceCheck(() => arrival.value))
  await drive({})
  arrival.value = projectId = '1'
  await pass(36 * second)
  expect([check.result, check.running, projectId]).toEqual([undefined, false, '1'])
  expect(requests.requestParam).toHaveBeenCalledTimes(length)
})

test.each([
  ['takes the address of the former one along', '', ['办公室', '办公室', '办公室', '']],
  [
    'leaves an address alone that was typed where there was none',
    '北山顶',
    ['北山顶', '北山顶', '北山顶', '北山顶'],
  ],
])('a new place %s', async (_, address, expected) => {
  // Zero coordinates count as missing, so the distance to any place is NaN and `isElsewhere` is
  // false: a typed address without a place holds everywhere.
  const record = reactive({ latitude: 0, longitude: 0, address })
  const source = { record, preset: (fill: (arrived: typeof record) => unknown) => fill(record) }
  requests.addressOf.mockResolvedValueOnce('办公室')
  await openWith(() => useWrittenPosition(source, { addressed: true }))
  const shownAddresses = [record.address]
  // On the way the phone tells its place every few metres.
  for (const east of [104.2004, 104.2014, 104.2024]) {
    // Taken before the move, to show that the coordinates follow even while the address stands.
    // The stops are about 0.1 km apart; only the third lies beyond 0.2 km from where the address
    // was found.
    const { latitude, longitude } = record
    await become({ longitude: east })
    expect(record).not.toMatchObject({ latitude, longitude })
    shownAddresses.push(record.address)
  }
  expect(shownAddresses).toEqual(expected)
})

test('an address that is missing is asked for again, one question at a time, for the newest place', async () => {
  const record = reactive({ latitude: 0, longitude: 0, address: '' })
  const source = { record, preset: (fill: (arrived: typeof record) => unknown) => fill(record) }
  const { addressOf } = requests
  let answer: (address: string) => void = () => {}
  addressOf.mockImplementation(() => new Promise((settle) => (answer = settle)))
  const answerWith = (address: string) => (answer(address), pass(10))

  await openWith(() => useWrittenPosition(source, { addressed: true }))
  // The stops are about 1 km apart, but `isAsking` holds back further questions until the first is
  // answered.
  for (const longitude of [104.21, 104.22, 104.23]) await become({ longitude })
  expect(addressOf).toHaveBeenCalledTimes(1)
  await answerWith('在路上')
  // The answer belongs to a place already left, so the record doesn't get it, and the pause before
  // the next question is 0 instead of 30 seconds.
  expect([record.address, addressOf.mock.calls.length]).toEqual(['', 2])
  expect(addressOf.mock.lastCall![0].longitude).toBe(record.longitude)
  await answerWith('')
  await pass(29 * second)
  expect(addressOf).toHaveBeenCalledTimes(2)
  await pass(second)
  expect(addressOf).toHaveBeenCalledTimes(3)

  // A page that has gone asks nothing, and what was typed needs no question.
  navigateTo('album')
  await answerWith('')
  await pass(minute)
  expect(addressOf).toHaveBeenCalledTimes(3)
  navigateBack()
  await pass(10)
  expect(addressOf).toHaveBeenCalledTimes(4)
  record.address = '北山顶'
  await answerWith('')
  await pass(minute)
  expect([record.address, addressOf.mock.calls.length]).toEqual(['北山顶', 4])
  // Emptied without `noteEntered`, so this counts as a missing address and not as one its user
  // wants empty.
  record.address = ''
  await pass(10)
  await answerWith('白沙路18号')
  await pass(minute)
  expect([record.address, addressOf.mock.calls.length]).toEqual(['白沙路18号', 5])
})

test('an address that its user empties stays empty elsewhere, too, until it is wanted anew', async () => {
  // As a draft has brought it back.
  const record = reactive({ latitude: 0, address: '北山顶' })
  let base = { latitude: 0, address: '' }
  const preset = (fill: (arrived: typeof base) => unknown) => {
    // Compared before the base is replaced: the record takes the new values only as long as it
    // showed the old address.
    const isTyped = record.address !== base.address
    base = { ...base }
    fill(base)
    if (!isTyped) Object.assign(record, base)
  }
  const type = (address: string) => {
    noteEntered(record, { address })
    record.address = address
  }
  const { addressOf } = requests
  let answer: (address: string) => void = () => {}
  addressOf.mockReset()
  addressOf.mockImplementation(() => new Promise((settle) => (answer = settle)))
  await openWith(() => useWrittenPosition({ record, preset }, { addressed: true }))
  type('')
  await become({ longitude: 104.31 })
  expect([record.address, addressOf.mock.calls.length]).toEqual(['', 0])

  // Who wants it anew gets the map's, and may empty that while the next one is on its way.
  forgetEmptied(record)
  await pass(10)
  answer('白沙路18号')
  await pass(10)
  expect(record.address).toBe('白沙路18号')
  await become({ longitude: 104.33 })
  // Typed and emptied while the question for 104.33 is open; its answer must reach neither the
  // record nor the base beneath it.
  type('村')
  type('')
  answer('白沙路20号')
  await become({ longitude: 104.34 })
  expect([record.address, base.address]).toEqual(['', ''])
})

test('a page that opens where the phone is known to be has its place at once', async () => {
  await openForm()
  const record = reactive({ latitude: 0 })
  // The phone tells nothing more, so the second page can only start from the place that the first
  // search found.
  await become({ finds: false })
  navigateTo('album')
  const preset = (fill: (arrived: typeof record) => unknown) => fill(record)
  await openWith(() => useWrittenPosition({ record, preset }))
  expect(record.latitude).toBeCloseTo(26.1, 1)
})

test('a record tells when its user was at the place that it names', async () => {
  const record = reactive({ latitude: 0, collectTime: '' })
  const preset = (fill: (arrived: typeof record) => unknown) => fill(record)
  await openWith(() => useStamp({ record, preset }))
  await pass(minute)
  await become(site)
  expect(record.latitude).toBeCloseTo(site.latitude, 1)
  // The clock started at 09:00 and one minute passed before the move, so the time is that of the
  // new place and not of opening.
  expect(record.collectTime).toContain('09:01')
})
