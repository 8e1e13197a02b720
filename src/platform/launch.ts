/**
 * What the phone says about itself and hands over when it starts the app. In a browser each value can be set in
 * the address: `/?platform=android&version=1.9.8&statusBar=24&now=2026-05-01T12:59#arguments={…}`.
 */
const given = new URLSearchParams(location.search)

export const launch = {
  /** "android", "ios" or, on a desktop, "web". */
  platform: given.get('platform') ?? platformOf(navigator.userAgent),
  version: given.get('version') ?? __APP_VERSION__,
  statusBar: given.get('statusBar'),
  now: given.get('now'),
  /** The text that another app passes. It can hold a password, so it stands behind the "#", where no server sees it. */
  arguments: new URLSearchParams(location.hash.slice(1)).get('arguments') ?? '',
}

// A password that came with the start doesn't stay in the address bar and the history.
if (launch.arguments) history.replaceState(history.state, '', location.pathname + location.search)

function platformOf(userAgent: string): string {
  if (/android/i.test(userAgent)) return 'android'
  return /iphone|ipad|ipod/i.test(userAgent) ? 'ios' : 'web'
}
