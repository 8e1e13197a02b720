import type { Platform } from '../../machinery/platform'

/** Keeps a file and gives its link, which anybody can follow. */
export function storeFile(platform: Platform, file: File, origin: string): string {
  const kind = file.name.split('.').at(-1)
  const path = `upload/${platform.newId()}.${kind}`
  // It stands at the app's own address, where a script in it could read the session.
  const headers = {
    'content-type': file.type,
    'content-security-policy': 'sandbox',
    'x-content-type-options': 'nosniff',
  }
  platform.onOpen('GET', path, () => new Response(file, { headers }))
  return `${origin}/api/${path}`
}
