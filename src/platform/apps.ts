import { hideLoading, showLoading } from './dialogs'
import { launch } from './launch'

/** Other apps on this phone, by their Android package ids; where there is no Android, they count as missing. */

interface RelatedApp {
  id?: string
}

/**
 * Starts another app with values that it reads at its start. Trying is the only way to know whether it is there: Chrome
 * names only apps that name this site, too.
 */
export async function startApp(
  packageId: string,
  extras: Record<string, string | number>,
): Promise<'started' | 'failed' | 'missing'> {
  if (launch.platform === 'android') {
    showLoading('正在打开...')
    const address = launchAddress(packageId, { ...extras, browser_fallback_url: missing() })
    const isOpen = await openApp(address).finally(hideLoading)
    if (isOpen) return 'started'
  }
  const { getInstalledRelatedApps } = navigator as { getInstalledRelatedApps?: () => Promise<RelatedApp[]> }
  const apps = await getInstalledRelatedApps?.call(navigator)
  return apps?.some(({ id }) => id === packageId) ? 'failed' : 'missing'
}

/** Opens an address that belongs to another app; false when no app came to the front. */
export function openApp(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    setTimeout(() => resolve(false), 2000)
    addEventListener('blur', () => resolve(true), { once: true })
    addEventListener('hashchange', ({ newURL }) => newURL === missing() && resolve(false), { once: true })
    location.assign(address)
  })
}

/** Where Chrome goes when the app is missing: it stays here, where it would open the Play Store otherwise. */
const missing = () => new URL('#missing', location.href).href

export function launchAddress(packageId: string, extras: Record<string, string | number>): string {
  const values = Object.entries(extras).map(
    ([name, value]) => `${typeof value === 'number' ? 'i' : 'S'}.${name}=${encodeURIComponent(value)}`,
  )
  return ['intent:#Intent', 'action=activity.MainActivity', `package=${packageId}`, ...values, 'end'].join(
    ';',
  )
}
