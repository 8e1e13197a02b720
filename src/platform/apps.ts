/**
 * Other apps on this phone, by their Android package ids. A browser knows those that are named as related in this
 * app's manifest, and only on Android; everywhere else they count as missing.
 */

interface RelatedApp {
  id?: string
}

export async function isInstalled(packageId: string): Promise<boolean> {
  const { getInstalledRelatedApps } = navigator as { getInstalledRelatedApps?: () => Promise<RelatedApp[]> }
  const apps = await getInstalledRelatedApps?.call(navigator)
  return !!apps?.some(({ id }) => id === packageId)
}

/** Starts another app with values that it reads at its start; false when it didn't come to the front. */
export function startApp(packageId: string, extras: Record<string, string | number>): Promise<boolean> {
  return openApp(launchAddress(packageId, extras))
}

/** Opens an address that belongs to another app; false when no app came to the front. */
export function openApp(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const failed = setTimeout(() => resolve(false), 2000)
    const started = () => {
      clearTimeout(failed)
      resolve(true)
    }
    addEventListener('blur', started, { once: true })
    location.assign(address)
  })
}

export function launchAddress(packageId: string, extras: Record<string, string | number>): string {
  const values = Object.entries(extras).map(
    ([name, value]) => `${typeof value === 'number' ? 'i' : 'S'}.${name}=${encodeURIComponent(value)}`,
  )
  return ['intent:#Intent', 'action=activity.MainActivity', `package=${packageId}`, ...values, 'end'].join(
    ';',
  )
}
