/** What phones and the media server tell each other of a connection, in the lines of the Session Description Protocol. */

/**
 * What our phones write that the media server needs. An odd number in one line has kept everybody out of every room,
 * so it gets these lines in this form, and no others.
 */
const known = new RegExp(
  `^(${[
    'v=0',
    'o=\\S{1,64} \\d{1,20} \\d{1,20} IN IP4 [\\d.]{7,15}',
    's=-',
    't=0 0',
    'm=(audio|video) \\d{1,5} UDP/TLS/RTP/SAVPF( \\d{1,3}){1,64}',
    'c=IN IP[46] [\\da-f.:]{2,45}',
    'a=group:BUNDLE( \\w{1,16}){1,2}',
    'a=(sendonly|recvonly|inactive|rtcp-mux|rtcp-rsize|ice-options:trickle)',
    'a=mid:\\w{1,16}',
    'a=(ice-ufrag|ice-pwd):[\\w+/]{4,256}',
    'a=fingerprint:sha-256 [\\dA-F:]{95}',
    'a=setup:(actpass|active|passive)',
    'a=extmap:([1-9]|1[0-4])(/(sendonly|recvonly))? [\\w:/.#-]{1,128}',
    'a=rtpmap:\\d{1,3} [\\w-]{1,32}/\\d{4,6}(/2)?',
    'a=fmtp:\\d{1,3} [\\w=;/-]{1,128}',
    'a=rtcp-fb:\\d{1,3} [a-z -]{1,32}',
    'a=ssrc:\\d{1,10} cname:[^\\s]{1,64}',
    'a=ssrc-group:FID \\d{1,10} \\d{1,10}',
    'a=rid:(large|small) send',
    'a=simulcast:send large;small',
  ].join('|')})$`,
)

export const knownLines = (description: string): string =>
  description
    .split(/\r?\n/)
    .filter((line) => known.test(line))
    .map((line) => `${line}\r\n`)
    .join('')

/**
 * Asks a phone for sound that leaves a narrow line room for a picture: fifty small packets a second would cost more
 * than what is in them.
 */
export const withLightSound = (description: string): string =>
  description.replace(/^a=fmtp:.*useinbandfec=1/m, '$&;maxaveragebitrate=16000;usedtx=1\r\na=ptime:60')

/** Keeps a phone from reporting how each packet of the others arrives: nobody reads it, and it fills a narrow line. */
export const withoutReports = (description: string): string =>
  description.replace(/^a=.*(transport-cc|transport-wide-cc|goog-remb).*\r\n/gm, '')
