/*
 * Checks which settings a release accepts and which builds they reach. The first tests hand
 * releaseSettings a text in place of `.env.local` and an object in place of the environment, so a
 * developer's own file and shell don't count. The last test stubs the real environment and lets
 * Vite resolve its config.
 */
import { resolveConfig } from 'vite'
import { afterEach, expect, test, vi } from 'vitest'
import { demoSettings, releaseSettings, stillOfDemo } from './settings'

afterEach(() => vi.unstubAllEnvs())

// The fourth row is a good list as written, but unquoted it ends at the "#", and that fault is
// reported before the rule for its value.
test.each([
  ['VITE_ICE_SERVERS=', 'VITE_ICE_SERVERS must be a JSON list'],
  ['VITE_ICE_SERVERS={"urls":"stun:a"}', 'VITE_ICE_SERVERS must be a JSON list'],
  ['VITE_ICE_SERVERS=[{"urls":"turn:a"}]', 'VITE_ICE_SERVERS must be a JSON list'],
  ['VITE_ICE_SERVERS=[{"urls":"turn:a","username":"b","credential":"c#d"}]', 'VITE_ICE_SERVERS is cut'],
  ['VITE_INITIAL_PASSWORD=LX#2026', 'VITE_INITIAL_PASSWORD is cut'],
  ['VITE_API_ROOT=https://a.example/api', 'VITE_API_ROOT must be an address'],
  ['VITE_API_ROOT=a.example/api/', 'VITE_API_ROOT must be an address'],
  ['VITE_CLIENT_CREDENTIALS=id:secret', 'VITE_CLIENT_CREDENTIALS must be Base64'],
  ['VITE_MAP_SERVICE=/map', 'VITE_MAP_SERVICE must be an address'],
  ['VITE_API_ROOTS=/api/', 'VITE_API_ROOTS is no setting'],
])('%s is refused', (line, fault) => {
  expect(() => releaseSettings(line, {})).toThrow(fault)
})

test('a release takes what the operator wrote as it stands, and knows what is still the demo’s', () => {
  const servers = '[{"urls":["stun:a:3478","turn:a?transport=tcp"],"username":"b","credential":"c#d$HOME"}]'
  // A byte order mark, CRLF line ends, a quoted "#", an empty value and a comment after a space
  // must all parse.
  const file = `\uFEFFVITE_ICE_SERVERS='${servers}'\r\nVITE_MAP_SERVICE=\r\n# none\r\nVITE_PROVINCE_ID=7 # ours\r\nVITE_API_ROOT=/old/api/`
  const settings = releaseSettings(file, { VITE_API_ROOT: 'https://a.example/api/' })
  const own = {
    VITE_ICE_SERVERS: servers,
    VITE_MAP_SERVICE: '',
    VITE_PROVINCE_ID: '7',
    VITE_API_ROOT: 'https://a.example/api/',
  }
  expect(settings).toEqual({ ...demoSettings(), ...own })
  // Holds only while `.env` has other values for the four names in `own`.
  expect(stillOfDemo(settings)).toEqual(Object.keys(settings).filter((name) => !(name in own)))
})

test('only a release is built with the operator’s settings', async () => {
  vi.stubEnv('VITE_API_ROOT', 'https://real.example/api/')
  vi.spyOn(console, 'warn').mockReturnValue()
  const callsReal = async (mode: string) => {
    const { define } = await resolveConfig({ mode }, 'build')
    return JSON.stringify(define).includes('real.example')
  }
  expect([await callsReal('production'), await callsReal('release')]).toEqual([false, true])
})
