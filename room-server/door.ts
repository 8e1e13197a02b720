import type { EntryPath } from '../src/blocks/meeting-room/entry-request'
import type { CameraEntry, Entry } from '../src/platform/video-room/signalling'
import { timeLimit } from '../src/platform/time-limit'
import { refuse } from './refusal'

/** Sends a request to the platform; the path is what follows its API root. */
export type AskPlatform = (path: string, init: RequestInit) => Promise<Response>

/** The platform has said neither yes nor no. The text is for the log, so it holds nothing that a phone has sent. */
export class NoAnswer extends Error {}

export const invalidEntry = '会议凭证无效，请返回后重新进入会议'

/** The requests by which the platform gives somebody a room. No other is repeated for a phone. */
const entryMethods: Record<EntryPath, 'GET' | 'POST'> = {
  'orvex/videoonline/start': 'POST',
  'wh/orvex/videoonline/into-wh-chatroom': 'POST',
  'flight/flightvideoonline/videoStart': 'POST',
  'flight/flightvideoonline/IntoVideoStart': 'POST',
  'blade-desk/process/departaccept/detailByVideo': 'GET',
}

/** Likewise those by which it gives the address of a camera's picture: what it sees now, and what it has recorded. */
export const livePath = 'video-monitor/projectunitdevice/getPreviewURLs'
const cameraPaths = [livePath, 'video-monitor/projectunitdevice/getPlaybackURLs']

/** In ms; less than a phone waits for its entry. */
const patience = 10_000

type Answer = Partial<Record<string, string | number>>

/**
 * Refuses everybody but whom the platform knows under this name and gives this room. Only the platform could check its
 * own signature, so the request that brought it is made once more, with the user's token.
 */
export async function checkEntry(askPlatform: AskPlatform, entry: Entry): Promise<void> {
  const { path, data } = entry.asked
  if (!Object.hasOwn(entryMethods, path)) refuse(invalidEntry)
  const ask = askingAs(entry.token, askPlatform)

  const { appId, roomNum, userSign, userName } = await ask(path, data, entryMethods[path as EntryPath])
  if (!userSign || !is(appId, entry.appId) || !is(roomNum, entry.roomId)) refuse(invalidEntry)
  if (!is(userName || (await loginName(ask)), entry.userId)) refuse(invalidEntry)
}

/**
 * The address of a camera, with its password. It comes from the platform, never from a phone: so there is nothing to
 * open that the user may not see.
 */
export async function askAddress(askPlatform: AskPlatform, { token, asked }: CameraEntry): Promise<string> {
  if (!cameraPaths.includes(asked.path)) refuse(unknownCamera)
  const address: unknown = await askingAs(token, askPlatform)(asked.path, asked.data)
  const isOpen = typeof address === 'string' && /^rtsp:/i.test(address) && URL.canParse(address)
  return isOpen ? address : refuse(unknownCamera)
}

const unknownCamera = '视频地址获取失败'

const is = (given: string | number | undefined, claimed: string) => !!given && String(given) === claimed

async function loginName(ask: ReturnType<typeof askingAs>) {
  const { id, account } = await ask('blade-user/myInfo')
  return account || (id && (await ask('blade-user/detail', { id })).account)
}

function askingAs(token: string, askPlatform: AskPlatform) {
  const sessionOver = '登录失效，请重新登录'
  if (!/^[!-~]+$/.test(token)) refuse(sessionOver)
  const headers = { 'blade-auth': `bearer ${token}`, 'Content-Type': 'application/json' }
  // A redirect would take the token to another host.
  const init: RequestInit = { headers, redirect: 'manual', signal: timeLimit(patience) }

  return async (path: string, data: object = {}, method = 'GET'): Promise<Answer> => {
    const asking =
      method === 'GET'
        ? askPlatform(`${path}?${new URLSearchParams(Object.entries(data))}`, init)
        : askPlatform(path, { ...init, method, body: JSON.stringify(data) })
    const response = await asking.catch((error: Error & { cause?: { code?: string } }) => {
      throw new NoAnswer(`${path}: ${error.cause?.code ?? error.name}`)
    })
    const reply = (await response.json().catch(() => null)) as Reply | null
    const code = response.ok ? Number(reply?.code) : response.status
    if (code === 200) return reply?.data ?? {}
    if (code === 401) return refuse(sessionOver)
    const saysNo = response.ok ? code : code === 400 || code === 403
    if (saysNo) return refuse(reply?.msg || invalidEntry)
    throw new NoAnswer(`${path}: no reply in an answer with status ${response.status}`)
  }
}

interface Reply {
  code?: number | string
  msg?: string
  data?: Answer | null
}
