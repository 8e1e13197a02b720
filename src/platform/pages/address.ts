import { watch } from 'vue'
import { toastText } from '@/platform/dialogs'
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

/** Ids of the pages in the browser's history, from the floor to the present entry. */
let shown = [floor]
/** The browser is on its way to another entry. */
let travelling = false
let restarting = false
/** The page that the address asked for while nobody had logged in. */
let requested = ''

/** `handOver` hears what another app passes while this one runs. */
export function followAddress(handOver: (text: string) => void): void {
  const mark = history.state as Mark
  if (!mark && !isEntry(addressed().split('?')[0])) requested = addressed()
  // A tab may be restored without the entries below its own.
  const place = mark?.place ?? 0
  arriveAt(place < history.length ? place : 0)
  if (history.length === 1) history.replaceState({ place: 0, isLowest: true }, '')
  reconcile()
  addEventListener('popstate', (event) => {
    const passed = takeArguments()
    onPopState(event.state as Mark)
    if (passed) handOver(passed)
  })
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
  if (!travelling) location.reload()
}

function onPopState(mark: Mark): void {
  if (restarting) return location.reload()
  if (travelling) {
    travelling = false
  } else if (!mark) {
    requested = addressed()
    arriveAt(shown.length)
    openRequested()
  } else {
    const place = mark.place ?? 0
    const left = shown
    arriveAt(place)
    if (place === 0 && pageStack.value.length === 1) {
      if (!isBackTaken()) return leaveApp(left, mark.isLowest)
    } else if (place < left.length) pressBack()
    goForwardAlong(left)
  }
  reconcile()
}

/** Where nothing lies below, only the phone can close the app: Android does so at the next press, an iPhone never. */
function leaveApp(left: number[], isLowest = false): void {
  if (!isLowest) return history.back()
  if (launch.platform !== 'android') return goForwardAlong(left)
  toastText('再按一次退出应用')
  setTimeout(() => goForwardAlong(left), 2000)
}

/**
 * Goes to the entry of the page that stayed open. A new one would not do: the phone's back key leaps over all entries
 * that were added since it was pressed, and out of the app, unless somebody has touched the screen.
 */
function goForwardAlong(left: number[]): void {
  const open = wantedEntries()
  const kept = left.filter((id, place) => id === open[place])
  if (kept.length <= shown.length) return
  travelling = true
  history.go(kept.length - shown.length)
  shown = kept
}

const wantedEntries = () => [floor, ...pageStack.value.map(({ id }) => id)]

function arriveAt(place: number): void {
  shown = Array.from({ length: place + 1 }, (_, below) => shown[below] ?? vacant)
  if ((history.state as Mark)?.place !== place) history.replaceState({ place }, '')
}

function openRequested(): void {
  if (!requested || !topPage.value || isEntry(topPage.value.route)) return
  const url = requested
  requested = ''
  if (!isTab(url) || url !== topPage.value.route) navigateTo(url)
}

function reconcile(): void {
  if (travelling || restarting) return
  const wanted = wantedEntries()
  let common = 1
  while (common < shown.length && shown[common] === wanted[common]) common++
  const keep = Math.min(shown.length, wanted.length > common ? common + 1 : common)
  if (shown.length > keep) {
    travelling = true
    history.go(keep - shown.length)
    shown = shown.slice(0, keep)
    return
  }
  for (const page of pageStack.value.slice(common - 1)) {
    const replaces = shown.length > common
    const address = `#/${urlOf(page)}`
    if (replaces) history.replaceState({ place: common }, '', address)
    else history.pushState({ place: common }, '', address)
    shown = [...shown.slice(0, common), page.id]
    common++
  }
}

/** The page that the address names. Nothing else in it goes any further: it may be a password that missed its place. */
function addressed(): string {
  return /^#\/*(pages\/[\w/-]+(\?.*)?)$/.exec(location.hash)?.[1] ?? ''
}
