import { navigateTo, onShow } from '@/platform/pages'
import { removeStorage, takeStorage, type Stored } from '@/platform/storage'

/** Opens another page by its route, or as a function does it. */
export type Opener = string | (() => unknown)

/**
 * Lets the user choose on another page. Pages share no objects: what was chosen waits in storage under a key, and goes to
 * the place that has opened the page, of which a form can have several.
 *
 *     const openAlbum = useChoice('temp_pic_paths', (links) => …)
 */
export function useChoice<K extends keyof Stored>(
  key: K,
  take: (chosen: Stored[K]) => unknown,
): (opener: Opener) => void {
  const open = useReturn(() => {
    const chosen = takeStorage(key)
    return chosen && take(chosen as Stored[K])
  })
  return (opener) => {
    removeStorage(key)
    open(opener)
  }
}

/** Opens another page, and hears when its user is back. */
export function useReturn(hear: () => unknown): (opener: Opener) => void {
  let isAway = false
  onShow(() => {
    if (!isAway) return
    isAway = false
    return hear()
  })
  return (opener) => {
    isAway = true
    if (typeof opener === 'string') navigateTo(opener)
    else opener()
  }
}
