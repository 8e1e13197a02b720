/**
 * What the phone says about itself and hands over when it starts the app. While developing and testing, each value can
 * be set in the address: `/?platform=android&version=1.9.8&statusBar=24&now=2026-05-01T12:59`. Real users can't: the
 * time stands on their evidence.
 */
const given = new URLSearchParams(import.meta.env.MODE === 'release' ? '' : location.search)

export const launch = {
  /** "android", "ios" or, on a desktop, "web". */
  platform: given.get('platform') ?? platformOf(navigator.userAgent),
  version: given.get('version') ?? __APP_VERSION__,
  statusBar: given.get('statusBar'),
  now: given.get('now'),
  /** The text that another app passes. */
  arguments: takeArguments() ?? '',
}

/**
 * Takes what another app has passed out of the address, `/#arguments={…}`. It can hold a password, so it stands behind
 * the "#", where no server sees it, and doesn't stay in the address bar and the history.
 */
export function takeArguments(): string | undefined {
  const text = new URLSearchParams(location.hash.slice(1)).get('arguments') ?? undefined
  if (text) history.replaceState(history.state, '', location.pathname + location.search)
  return text
}

function platformOf(userAgent: string): string {
  if (/android/i.test(userAgent)) return 'android'
  return /iphone|ipad|ipod/i.test(userAgent) ? 'ios' : 'web'
}
