/*
 * Checks that knownLines keeps every line of the needed forms unchanged and drops those whose
 * numbers or names are out of range: extmap 10 stays, while -1 and 4294967295 go.
 */
import { expect, test } from 'vitest'
import { knownLines } from './description'

test('what any browser must say to be heard and seen comes through, and nothing odd beside it', () => {
  const needed = [
    'o=mozilla...THIS_IS_SDPARTA-99.0 4152002809011487206 0 IN IP4 0.0.0.0',
    // A browser that knows its addresses already names one of them.
    'm=video 52311 UDP/TLS/RTP/SAVPF 120 124',
    'c=IN IP6 240e:3b7::1a',
    'a=extmap:9/sendonly urn:ietf:params:rtp-hdrext:sdes:rtp-stream-id',
    'a=extmap:10 urn:ietf:params:rtp-hdrext:sdes:rtp-stream-id',
    'a=fmtp:109 maxplaybackrate=48000;stereo=1;useinbandfec=1',
    'a=ssrc:2199919670 cname:{6d6aa78d-0a7c-4fa1-88bf-13068b861e4e}',
    'a=ssrc-group:FID 2199919670 2471803365',
    'a=simulcast:send large;small',
  ]
  const odd = [
    'a=extmap:-1 urn:ietf:params:rtp-hdrext:sdes:mid',
    'a=extmap:4294967295/sendonly urn:x',
    'a=mid:',
  ]
  const lines = (all: string[]) => all.map((line) => `${line}\r\n`).join('')
  // Odd lines stand on both sides, so neither the start nor the end of a description lets one
  // through, and the needed ones keep their order.
  expect(knownLines(lines([...odd, ...needed, ...odd]))).toBe(lines(needed))
})
