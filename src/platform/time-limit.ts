/** Ends a request after so many milliseconds. The oldest phones have no `AbortSignal.timeout`. */
export function timeLimit(milliseconds: number): AbortSignal {
  const limit = new AbortController()
  setTimeout(() => limit.abort(), milliseconds)
  return limit.signal
}

/** An answer of which nothing arrives for so long is given up, in milliseconds. */
const longestPause = 60_000

/** Like `fetch`, however long the answer takes while it keeps arriving. */
export async function fetchPatiently(url: string, init?: RequestInit): Promise<Response> {
  const limit = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(() => limit.abort(), longestPause)
  }
  wait()
  const response = await fetch(url, { ...init, signal: limit.signal })
  // Browsers refuse to make an answer with some of the other states.
  if (response.status !== 200) return response
  const following = new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, way) {
      wait()
      way.enqueue(piece)
    },
    flush: () => clearTimeout(timer),
  })
  return new Response(response.body?.pipeThrough(following), response)
}
