import { existsSync, readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'

/** What the app is built with: the demo's values in `.env`, and for a release the operator's over them. */
export type Settings = Record<string, string>

/** What a value must be, in words and as a test. */
type Rule = [wanted: string, holds: (value: string) => boolean]

const matching = (wanted: string, pattern: RegExp): Rule => [wanted, (value) => pattern.test(value)]
const orEmpty = ([wanted, holds]: Rule): Rule => [`${wanted}, or empty`, (value) => !value || holds(value)]

function address(more = '', pattern = /./): Rule {
  const isAddress = (value: string) =>
    /^(https?:\/\/|\.{0,2}\/)\S*$/.test(value) && URL.canParse(value, 'https://app/')
  return [
    `an address that begins with "https://" or "/"${more}`,
    (value) => isAddress(value) && pattern.test(value),
  ]
}

const text = matching('a text', /\S/)
const id = matching('an id of digits', /^\d+$/)
const appId = matching('a package id such as com.example.app', /^[a-z]\w*(\.[a-z]\w*)+$/i)
const folder = address(' and ends in "/"', /\/$/)

const rules: Record<string, Rule> = {
  VITE_API_ROOT: address(' and ends in "api/"', /api\/$/),
  VITE_CLIENT_CREDENTIALS: [
    'Base64 of "id:secret"',
    (value) => /^[A-Za-z0-9+/]+=*$/.test(value) && Buffer.from(value, 'base64').includes(':'),
  ],
  VITE_SIBLING_PACKAGE: address(),
  VITE_SIBLING_APP_ID: appId,
  VITE_CAMERA_APP_ID: appId,
  VITE_CAMERA_APP_SCHEME: matching('a URL scheme, without "://"', /^[a-z][a-z\d+.-]*$/i),
  VITE_CAMERA_APP_STORE: ['a whole address', (value) => URL.canParse(value)],
  VITE_PROVINCE_ID: id,
  VITE_CONSTRUCTION_PARENT_ID: id,
  VITE_CONSTRUCTION_COMPANY_ID: id,
  VITE_FAILURE_TYPES_ID: id,
  VITE_IP_ADDRESS: text,
  VITE_INITIAL_PASSWORD: text,
  VITE_MAP_SERVICE: orEmpty(address(' and holds {place}', /\{place\}/)),
  VITE_MAP_NAVIGATION: folder,
  VITE_ROOM_SERVER: folder,
  VITE_ICE_SERVERS: [
    'a JSON list of {"urls": "stun:…"} and {"urls": "turn:…", "username", "credential"}; [] for none',
    isListOfIceServers,
  ],
  VITE_OPERATOR_NAME: text,
  VITE_WEB_ADDRESS: text,
  VITE_OPERATOR_INITIALS: text,
  VITE_PROVINCE_INITIALS: text,
  VITE_CITY_EXAMPLES: text,
}

/** A browser opens no room at all when one of the servers is not to its liking. */
function isListOfIceServers(value: string): boolean {
  const isServer = ({ urls, username, credential }: RTCIceServer) =>
    urls.length > 0 &&
    [urls]
      .flat()
      .every(
        (url) => /^stuns?:[^\s/]+$/.test(url) || (/^turns?:[^\s/]+$/.test(url) && username && credential),
      )
  try {
    return (JSON.parse(value) as RTCIceServer[]).every(isServer)
  } catch {
    return false
  }
}

const read = (file: string) => (existsSync(file) ? readFileSync(file, 'utf8') : '')

/** Neither `.env.local` nor the environment counts here, so the demo and the tests never call a real platform. */
export const demoSettings = () => checked(read('.env'))

/** The environment holds over the operator's file, and that over the demo's. */
export function releaseSettings(file = read('.env.local'), environment = process.env): Settings {
  const given = Object.entries(environment).filter(([name]) => name in rules)
  return checked(`${read('.env')}\n${file}`, Object.fromEntries(given) as Settings)
}

export function stillOfDemo(settings: Settings): string[] {
  const demo = demoSettings()
  return Object.keys(settings).filter((name) => settings[name] === demo[name])
}

/** Outside quotes a "#" begins a comment, which is hardly meant where it has no space before it. */
const cutLine = /^(?:export)? *(VITE_\w+) *= *(?!['"` ])(?:[^#\n]*[^#\s])?#/gm

/** Names every setting that is malformed, but not its value, which can be a secret. */
function checked(file: string, overrides: Settings = {}): Settings {
  const written = Object.entries(parseEnv(file.replaceAll('\uFEFF', ''))).filter(([name]) =>
    name.startsWith('VITE_'),
  )
  const settings = { ...(Object.fromEntries(written) as Settings), ...overrides }
  const cut = [...file.matchAll(cutLine)].map(([, name]) => name)

  const faults = Object.keys({ ...rules, ...settings }).flatMap((name) => {
    if (!rules[name]) return `${name} is no setting; .env lists them`
    if (cut.includes(name)) return `${name} is cut at its "#": put the value in single quotes`
    const [wanted, holds] = rules[name]
    return holds(settings[name] ?? '') ? [] : `${name} must be ${wanted}`
  })
  if (!faults.length) return settings
  const message = ['Malformed settings:', ...faults].join('\n  ')
  // Whoever deploys needs the names, not the way through the code.
  throw Object.assign(new Error(message), { stack: message })
}
