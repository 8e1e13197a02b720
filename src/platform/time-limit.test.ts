/*
 * Feeds `fetchPatiently` a body by hand, part by part, while fake timers move the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fetchPatiently } from './time-limit'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('an answer is read as long as it keeps arriving, and given up when it stands still', async () => {
  let arriving!: ReadableStreamDefaultController<Uint8Array>
  vi.stubGlobal('fetch', (_: string, { signal }: RequestInit) => {
    const body = new ReadableStream<Uint8Array>({
      start(controller) {
        arriving = controller
        // The stubbed body has to fail by itself when the request is aborted.
        signal!.addEventListener('abort', () => controller.error(signal!.reason))
      },
    })
    return Promise.resolve(new Response(body))
  })
  const bytes = (text: string) => new TextEncoder().encode(text)
  const whole = (await fetchPatiently('/')).text()
  // Three waits of 50 seconds make 150, well over the 60 that end the second answer, so each part
  // must start the time anew.
  for (const part of ['松溪', '县', '白沙村']) {
    arriving.enqueue(bytes(part))
    await vi.advanceTimersByTimeAsync(50_000)
  }
  arriving.close()
  expect(await whole).toBe('松溪县白沙村')

  // The expectation is attached before the clock moves, so the rejection finds a handler.
  const broken = expect((await fetchPatiently('/')).text()).rejects.toThrow()
  arriving.enqueue(bytes('松溪'))
  await vi.advanceTimersByTimeAsync(60_000)
  await broken
})
