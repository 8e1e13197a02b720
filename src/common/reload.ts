import { onShow } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Stored {
    /** Data has changed: the next list that is shown loads anew. */
    IS_NEED_UPDATE: boolean
  }
}

/** Tells the pages below that data has changed. */
export function askReload(): void {
  setStorage('IS_NEED_UPDATE', true)
}

/** Loads anew when data has changed since. One flag serves the whole app: the page that is shown first takes it. */
export function onReloadAsked(reload: () => unknown): void {
  onShow(() => {
    if (!getStorage('IS_NEED_UPDATE')) return undefined
    setStorage('IS_NEED_UPDATE', false)
    return reload()
  })
}
