/**
 * Puts away the dialog or the list of choices that is open over the page, as a tap beside it or on its "cancel" does;
 * false when there is none. The back key asks this first: nobody loses a half-filled form because a list was open.
 */
export function closeOverlay(): boolean {
  const dialog = lastSeen('.van-dialog')
  const target = dialog
    ? (dialog.querySelector<HTMLElement>('.van-dialog__cancel') ??
      dialog.querySelector<HTMLElement>('.van-dialog__confirm'))
    : lastSeen('.van-overlay')
  target?.click()
  return !!target
}

/** What is on its way out doesn't count. */
function lastSeen(selector: string): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>(`${selector}:not([class*='leave-active'])`)]
    .filter((element) => element.getClientRects().length > 0)
    .pop()
}
