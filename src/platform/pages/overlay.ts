import { backOutOfDialog, withdrawDialogs } from '@/platform/dialogs'
import { livePages, type Page } from './stack'

/**
 * Gives the back key to the dialog, the list of choices or the form that has come up on the page; false when there is
 * none. A list goes as by a tap beside it, a form as by its button: nobody loses what is below because one was open.
 */
export function closeOverlay(): boolean {
  if (backOutOfDialog()) return true
  const away = waysOut().pop()
  away?.click()
  return !!away
}

/** Another page has come to the top. What stood over the former one goes, so that nothing is chosen for nobody. */
export function clearOverlays(): void {
  for (const away of waysOut()) if (!away.closest('main')) away.click()
  withdrawDialogs(({ owner, lasting }) => !lasting && !livePages.value.includes(owner as Page))
}

/** What puts away the lists and forms that have come up; those on their way out don't count. */
function waysOut(): HTMLElement[] {
  const ways = `.van-overlay:not([class*='leave-active']), .sub-window > .away`
  return [...document.querySelectorAll<HTMLElement>(ways)].filter(
    (element) => element.getClientRects().length > 0,
  )
}
