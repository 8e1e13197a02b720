import { watch } from 'vue'
import { backKeyHeld, toastText } from '@/platform/dialogs'
import { launch, takeArguments } from '@/platform/launch'
import { isEntry, isTab, navigateTo, pageStack, topPage, urlOf } from './stack'
import { isBackTaken, pressBack } from './page'

/**
 * Keeps the browser's history in step with the page stack, one entry for each page, so that the back key works and
 * a typed address opens its page. An address that the app wrote itself opens nothing again, neither after a reload nor
 * by the forward key: its page would stand without those below it, past the checks of its list, on stale keys.
 */

/**
 * What the app leaves on each entry of the history; one that somebody typed has nothing. Below the lowest entry there is
 * no other site: so it is where the app was started from the home screen.
 */
type Mark = { place?: number; isLowest?: boolean } | null

/** The entry below all pages: from here the back key leaves the app, unless a dialog is open that takes it first. */
const floor = -1
/** An entry without a living page. */
const vacant = 0

/** Ids of the pages in the browser's history, from the floor up. */
let entries = [floor]
/** Where the browser stands among them, and where the app has sent it. */
let place = 0
let bound: number | undefined
/** Whether somebody has touched the screen since the browser has moved among the entries. */
let isTouched = true
let restarting = false
/** The page that the address asked for while nobody had logged in. */
let requested = ''

/** `handOver` hears what another app passes while this one runs. */
export function followAddress(handOver: (text: string) => void): void {
  const mark = history.state as Mark
  if (!mark && !isEntry(addressed().split('?')[0])) requested = addressed()
  // A tab may be restored without the entries below its own.
  const marked = mark?.place ?? 0
  arriveAt(marked < history.length ? marked : 0)
  if (history.length === 1) history.replaceState({ place: 0, isLowest: true }, '')
  reconcile()
  addEventListener('popstate', (event) => {
    const passed = takeArguments()
    onPopState(event.state as Mark)
    if (passed) handOver(passed)
  })
  const takeTouch = ({ isTrusted }: Event) => {
    if (!isTrusted || isTouched) return
    isTouched = true
    reconcile()
  }
  addEventListener('click', takeTouch, true)
  watch(
    pageStack,
    () => {
      openRequested()
      reconcile()
    },
    { flush: 'post' },
  )
}

/** Starts the app anew. The browser drops a reload that meets its own way back, so the one waits for the other. */
export function restartApp(): void {
  // Several signs of one cause come at once, and Chromium can crash when it is told to reload while it reloads.
  if (restarting) return
  restarting = true
  if (bound === undefined) location.reload()
}

function onPopState(mark: Mark): void {
  if (restarting) return location.reload()
  const [from, sentTo] = [place, bound]
  bound = undefined
  isTouched = false
  if (!mark) {
    requested = addressed()
    entries = entries.slice(0, place + 1)
    arriveAt(place + 1)
    openRequested()
  } else {
    arriveAt(mark.place ?? 0)
    // The key can be pressed while the browser is on its way, and then leads elsewhere.
    const isBackKey = place < from && place !== sentTo && !backKeyHeld.value
    if (isBackKey && place === 0 && pageStack.value.length === 1) {
      if (!isBackTaken()) return leaveApp(mark.isLowest)
    } else if (isBackKey) pressBack()
  }
  reconcile()
}

/** Where nothing lies below, only the phone can close the app: Android does so at the next press, an iPhone never. */
function leaveApp(isLowest = false): void {
  if (!isLowest) return history.back()
  if (launch.platform !== 'android') return reconcile()
  toastText('再按一次退出应用')
  setTimeout(reconcile, 2000)
}

function arriveAt(present: number): void {
  place = present
  while (entries.length <= place) entries.push(vacant)
  if ((history.state as Mark)?.place !== place) history.replaceState({ place }, '')
}

function openRequested(): void {
  if (!requested || !topPage.value || isEntry(topPage.value.route)) return
  const url = requested
  requested = ''
  if (!isTab(url) || url !== topPage.value.route) navigateTo(url)
}

/**
 * Goes to the first entry that isn't as it should be, and writes the rest from there. The phone's back key leaps over all
 * entries of the app, and out of it, when one was added after a press without a touch. So a page that stayed open when the
 * key was pressed keeps its entry, and one that opens by itself gets its own with the next touch.
 */
function reconcile(): void {
  if (bound !== undefined || restarting) return
  const wanted = [floor, ...pageStack.value.map(({ id }) => id)]
  let common = 1
  while (common < wanted.length && wanted[common] === entries[common]) common++
  const target = Math.min(common, wanted.length - 1, entries.length - 1)
  if (target !== place) {
    bound = target
    return history.go(target - place)
  }
  for (const page of pageStack.value.slice(common - 1)) {
    const address = `#/${urlOf(page)}`
    if (common === place) history.replaceState({ place }, '', address)
    else if (isTouched) history.pushState({ place: common }, '', address)
    else break
    place = common++
  }
  entries = wanted.slice(0, common)
}

/** The page that the address names. Nothing else in it goes any further: it may be a password that missed its place. */
function addressed(): string {
  return /^#\/*(pages\/[\w/-]+(\?.*)?)$/.exec(location.hash)?.[1] ?? ''
}
