import { onScopeDispose, watch, type Ref } from 'vue'
import { lockOrientation } from '../screen'

/**
 * Takes the browser's bars away and turns the screen while `on` holds. The whole document goes full screen, not the
 * video, so that the page's controls and toasts still show.
 */
export function useFullScreen(on: Ref<boolean>): void {
  const follow = () => (on.value &&= !!document.fullscreenElement)

  async function enter() {
    await document.documentElement.requestFullscreen?.().catch(() => undefined)
    if (on.value) lockOrientation('landscape-primary')
  }

  function leave() {
    lockOrientation('portrait-primary')
    if (document.fullscreenElement) void document.exitFullscreen()
  }

  watch(on, (full) => (full ? enter() : leave()))
  document.addEventListener('fullscreenchange', follow)
  onScopeDispose(() => {
    document.removeEventListener('fullscreenchange', follow)
    if (document.fullscreenElement) void document.exitFullscreen()
  })
}
