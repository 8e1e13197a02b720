import { expect, test } from 'vitest'
import { playableAddress } from './stream-address'

test.each([
  ['HTTPS://cameras.example.com/a.m3u8', '', 'HTTPS://cameras.example.com/a.m3u8'],
  [
    'rtsp://u:p$&@host/a?b=1#c',
    '/hls?src={url}&mp4',
    '/hls?src=rtsp%3A%2F%2Fu%3Ap%24%26%40host%2Fa%3Fb%3D1%23c&mp4',
  ],
  ['rtsp://host/a', '', undefined],
])('%s with the gateway "%s"', (address, gateway, playable) => {
  expect(playableAddress(address, gateway)).toBe(playable)
})
