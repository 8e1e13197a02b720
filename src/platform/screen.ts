import { onScopeDispose } from 'vue'
import { onShow } from './pages'

/** Keeps the phone from switching its screen off while this page is open; the phone forgets it in the background. */
export function keepScreenOn(): void {
  let lock: WakeLockSentinel | undefined
  onShow(async () => {
    lock = await navigator.wakeLock?.request('screen').catch(() => undefined)
  })
  onScopeDispose(() => lock?.release())
}
