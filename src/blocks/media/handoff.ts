import { navigateTo, onShow } from '@/platform/pages'
import { removeStorage, takeStorage, type Stored } from '@/platform/storage'
import type { ServerMedia } from './records'

declare module '@/platform/storage' {
  interface Stored {
    /** Links of the photos or videos that were chosen, joined with ",". */
    temp_pic_paths: string
    TEMP_VIDEO_PATH: ServerMedia
    /** The video that the preview page plays: its path on the phone, or its link when it is no longer there. */
    temp_video_path: string
  }
}

/**
 * Opens the page on which something is chosen. What was left there under the key goes to the place that opened it, of
 * which a page can have several.
 */
export function useChoice<K extends keyof Stored>(
  key: K,
  take: (chosen: Stored[K]) => void,
): (page: string) => void {
  let waiting = false
  onShow(() => {
    if (!waiting) return
    waiting = false
    const chosen = takeStorage(key)
    if (chosen) take(chosen as Stored[K])
  })
  return (page) => {
    removeStorage(key)
    waiting = true
    navigateTo(page)
  }
}
