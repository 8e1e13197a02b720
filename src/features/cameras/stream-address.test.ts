import { expect, test, vi } from 'vitest'
import { playableAddress } from './stream-address'

test.each([
  ['HTTPS://cameras.example.com/a@1.m3u8', 'HTTPS://cameras.example.com/a@1.m3u8'],
  ['rtsp://host/a', undefined],
])('%s without a gateway', async (address, playable) => {
  expect(await playableAddress(address, '')).toBe(playable)
})

test.each(['rtsp://u:p$&@host/a?b=1#c', 'https://u:p@host/a.m3u8'])(
  '%s goes to the gateway in a body',
  async (address) => {
    const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('7/index.m3u8\n'))
    expect(await playableAddress(address, 'https://gate/hls/open')).toBe('https://gate/hls/7/index.m3u8')
    const [url, init] = fetched.mock.lastCall!
    expect([url, (init?.body as URLSearchParams).get('src')]).toEqual(['https://gate/hls/open', address])
  },
)
