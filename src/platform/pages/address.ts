import { watch } from 'vue'
import { takeArguments } from '@/platform/launch'
import { closeOverlay } from './overlay'
import { isEntry, isTab, navigateTo, pageStack, topPage, urlOf } from './stack'
import { pressBack } from './page'

/**
 * Keeps the browser's history in step with the page stack, one entry for each page, so that the back key works and
 * an address opens its page.
 */

/** The entry below all pages: from here the back key leaves the app, unless a dialog is open that it closes first. */
const floor = -1

/** Ids of the pages in the browser's history, from the floor to the present entry. */
let shown: number[] = []
/** The browser is on its way back to an earlier entry. */
let travelling = false
/** The page that the address asked for while nobody had logged in. */
let requested = ''

/** `handOver` hears what another app passes while this one runs. */
export function followAddress(handOver: (text: string) => void): void {
  const wanted = addressed()
  if (wanted && !isEntry(wanted.split('?')[0])) requested = wanted
  shown = [floor, ...pageStack.value.map((page) => page.id)]
  history.replaceState({ page: floor }, '')
  history.pushState({ page: shown[shown.length - 1] }, '')
  addEventListener('popstate', (event) => {
    const passed = takeArguments()
    onPopState(event)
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

function onPopState(event: PopStateEvent): void {
  if (travelling) {
    travelling = false
    reconcile()
    return
  }
  const id = (event.state as { page?: number } | null)?.page
  const place = id === undefined ? -1 : shown.indexOf(id)
  if (place >= 0) {
    const leaves = place === 0 && pageStack.value.length === 1
    shown = shown.slice(0, place + 1)
    if (!leaves) pressBack()
    else if (!closeOverlay()) return history.back()
  } else {
    // Somebody typed an address, or went forward to a page that has been closed.
    requested = addressed()
    shown = [...shown, 0]
    openRequested()
  }
  reconcile()
}

function openRequested(): void {
  if (!requested || !topPage.value || isEntry(topPage.value.route)) return
  const url = requested
  requested = ''
  if (!isTab(url) || url !== topPage.value.route) navigateTo(url)
}

function reconcile(): void {
  if (travelling) return
  const wanted = [floor, ...pageStack.value.map(({ id }) => id)]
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
    if (replaces) history.replaceState({ page: page.id }, '', address)
    else history.pushState({ page: page.id }, '', address)
    shown = [...shown.slice(0, common), page.id]
    common++
  }
}

/** The page that the address names. Nothing else in it goes any further: it may be a password that missed its place. */
function addressed(): string {
  return /^#\/*(pages\/[\w/-]+(\?.*)?)$/.exec(location.hash)?.[1] ?? ''
}
