import { hideLoading, showLoading } from './dialogs'

/** The app's files stay on the phone for use without a connection; a new version waits beside them until it is let in. */

export function keepAppOnPhone(): void {
  if (import.meta.env.PROD) navigator.serviceWorker?.register('./sw.js').catch(console.warn)
}

/**
 * Looks for a new version and starts the app anew with it, if `mayRestart` still agrees when it is ready: a restart
 * closes every page. False when the app goes on as it is.
 */
export async function takeNewVersion(mayRestart: () => boolean): Promise<boolean> {
  const registration = await navigator.serviceWorker?.getRegistration().catch(() => undefined)
  if (!registration?.active) return false
  // One that has arrived earlier needs no connection.
  if (!registration.waiting) await registration.update().catch(() => undefined)
  if (registration.installing) await reaches(registration.installing, 'installed', 120_000)
  const ready = registration.waiting
  if (!ready || !mayRestart()) return false
  showLoading('正在更新...')
  await stillness()
  const tookOver = mayRestart() && (await letIn(ready))
  if (tookOver) location.reload()
  else hideLoading()
  return tookOver
}

async function letIn(worker: ServiceWorker): Promise<boolean> {
  worker.postMessage({ type: 'SKIP_WAITING' })
  return worker.state === 'activated' || reaches(worker, 'activated', 60_000)
}

/**
 * Waits until the page has loaded nothing for a second. The old version makes way when it has no work, and one that is
 * woken again at that moment holds on for half a minute.
 */
async function stillness(): Promise<void> {
  let loaded = true
  const watcher = new PerformanceObserver(() => (loaded = true))
  watcher.observe({ type: 'resource' })
  while (loaded) {
    loaded = false
    await new Promise((waited) => setTimeout(waited, 1000))
  }
  watcher.disconnect()
}

/** False when the worker has failed, or has taken longer than so many milliseconds. */
function reaches(worker: ServiceWorker, state: ServiceWorkerState, patience: number): Promise<boolean> {
  return new Promise((resolve) => {
    setTimeout(() => resolve(false), patience)
    worker.addEventListener('statechange', () => {
      if ([state, 'redundant'].includes(worker.state)) resolve(worker.state === state)
    })
  })
}
