import { hideLoading, showLoading } from './dialogs'

/** The app's files stay on the phone for use without a connection; a new version waits beside them until it is let in. */

/** One file that fails ends the fetching of all. It then goes on where it stopped, until the app is whole. */
export async function keepAppOnPhone(): Promise<void> {
  if (!import.meta.env.PROD || !navigator.serviceWorker) return
  while (!(await install())) await anotherChance()
}

/** False when the line has failed. A browser that refuses the worker for good is not asked again. */
async function install(): Promise<boolean> {
  try {
    const { installing, active } = await navigator.serviceWorker.register('./sw.js')
    return !!active || !installing || (await reaches(installing, 'installed', 600_000))
  } catch (error) {
    console.warn(error)
    return !(error instanceof TypeError)
  }
}

function anotherChance(): Promise<void> {
  return new Promise((resolve) => {
    const goOn = () => {
      clearTimeout(timer)
      removeEventListener('online', goOn)
      resolve()
    }
    const timer = setTimeout(goOn, 15_000)
    addEventListener('online', goOn)
  })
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
