import { backOutOfDialog } from '@/platform/dialogs'

/**
 * Gives the back key to the dialog or the list of choices that is open over the page; false when there is none. A list
 * goes as by a tap beside it: nobody loses a half-filled form because one was open.
 */
export function closeOverlay(): boolean {
  if (backOutOfDialog()) return true
  // What is on its way out doesn't count.
  const beside = [...document.querySelectorAll<HTMLElement>(`.van-overlay:not([class*='leave-active'])`)]
    .filter((element) => element.getClientRects().length > 0)
    .pop()
  beside?.click()
  return !!beside
}
