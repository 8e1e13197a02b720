import { onScopeDispose } from 'vue'
import { onShow } from './pages'

const lockScreen = async () => navigator.wakeLock?.request('screen').catch(() => undefined)

/** Keeps the phone from switching its screen off while this page is open; the phone forgets it in the background. */
export function keepScreenOn(): void {
  let lock: WakeLockSentinel | undefined
  onShow(async () => {
    lock = await lockScreen()
  })
  onScopeDispose(() => lock?.release())
}

/** The same while something runs that would stand still when the screen goes off. */
export async function withScreenOn<T>(run: () => Promise<T>): Promise<T> {
  const locks = [lockScreen()]
  const renew = () => document.visibilityState === 'visible' && locks.push(lockScreen())
  document.addEventListener('visibilitychange', renew)
  try {
    return await run()
  } finally {
    document.removeEventListener('visibilitychange', renew)
    for (const lock of locks) void lock.then((held) => held?.release())
  }
}

type Orientation = 'portrait-primary' | 'landscape-primary'

/** Holds the screen in one direction, or lets it go. Browsers allow it in full screen and to installed apps only. */
export function lockOrientation(direction?: Orientation): void {
  const orientation = screen.orientation as
    { lock?: (to: Orientation) => Promise<void>; unlock?: () => void } | undefined
  try {
    if (direction) orientation?.lock?.(direction).catch(() => undefined)
    else orientation?.unlock?.()
  } catch {
    // What was never held needs no letting go.
  }
}

/** Keeps the screen upright while this page is open. */
export function keepUpright(): void {
  lockOrientation('portrait-primary')
  onScopeDispose(() => lockOrientation())
}
