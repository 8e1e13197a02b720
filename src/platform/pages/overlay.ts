import { backOutOfDialog } from '@/platform/dialogs'

/**
 * Gives the back key to the dialog, the list of choices or the form that has come up on the page; false when there is
 * none. A list goes as by a tap beside it, a form as by its button: nobody loses what is below because one was open.
 */
export function closeOverlay(): boolean {
  if (backOutOfDialog()) return true
  // What is on its way out doesn't count.
  const ways = `.van-overlay:not([class*='leave-active']), .sub-window > .away`
  const away = [...document.querySelectorAll<HTMLElement>(ways)]
    .filter((element) => element.getClientRects().length > 0)
    .pop()
  away?.click()
  return !!away
}
