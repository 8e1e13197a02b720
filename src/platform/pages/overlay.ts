import { backOutOfDialog, withdrawDialogs } from '@/platform/dialogs'
import { livePages, type Page } from './stack'

/**
 * Gives the back key to the dialog or the list of choices that is open over the page; false when there is none. A list
 * goes as by a tap beside it: nobody loses a half-filled form because one was open.
 */
export function closeOverlay(): boolean {
  if (backOutOfDialog()) return true
  const beside = besideLists().pop()
  beside?.click()
  return !!beside
}

/** Another page has come to the top. What stood over the former one goes, so that nothing is chosen for nobody. */
export function clearOverlays(former?: Page): void {
  for (const beside of besideLists()) if (!beside.closest('main')) beside.click()
  if (former && !livePages.value.includes(former)) withdrawDialogs(({ lasting }) => !lasting)
}

/** What is to be tapped to put the open lists away; those that are on their way out don't count. */
const besideLists = () =>
  [...document.querySelectorAll<HTMLElement>(`.van-overlay:not([class*='leave-active'])`)].filter(
    (element) => element.getClientRects().length > 0,
  )
