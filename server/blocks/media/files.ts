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
  platform.onOpen('GET', path, (ask) => answerInPieces(file, ask.headers, headers))
  return `${origin}/api/${path}`
}

/** Answers with as much of a file as was asked for: an iPhone plays only videos that come in pieces. */
export function answerInPieces(file: Blob, asked: Headers, headers: Record<string, string>): Response {
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(asked.get('range') ?? '') ?? []
  if (!first || Number(first) >= file.size) return new Response(file, { headers })
  const end = last ? Math.min(Number(last) + 1, file.size) : file.size
  const range = `bytes ${first}-${end - 1}/${file.size}`
  return new Response(file.slice(Number(first), end), {
    status: 206,
    headers: { ...headers, 'content-range': range },
  })
}
