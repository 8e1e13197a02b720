import type { Platform } from '../../machinery/platform'

/** Keeps a file and gives its link, which anybody can follow. */
export function storeFile(platform: Platform, file: File, origin: string): string {
  const kind = file.name.split('.').at(-1)
  const path = `upload/${platform.newId()}.${kind}`
  platform.onOpen('GET', path, () => new Response(file, { headers: { 'content-type': file.type } }))
  return `${origin}/api/${path}`
}
