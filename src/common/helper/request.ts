import { baseIp, clientCredentials } from '@/common/settings'
import { isOffline, restartIfReplaced, type LoginAnswer } from '@/common/session'
import { settle, withoutMarks } from '@/common/capture-marks'
import { hideLoading, showLoading } from '@/platform/dialogs'
import { closeOverlay, navigateTo, topPage, type Page } from '@/platform/pages'
import { getStorage, removeStorage } from '@/platform/storage'
import { RequestFailure } from './failure'
import { fail, parseAnswer, send, serverTrouble, statusKind, statusText } from './http'

export type Method = 'GET' | 'POST'
/** An object, whose fields become the query of a GET; some paths take a bare value or a list. */
export type Payload = object | string | number

interface Envelope<T> {
  /** 200 for success, 401 for a session that has ended; anything else is a refusal. */
  code: number | string
  msg: string
  data: T
}

/** What the mask stands for, by the page that asked: it stays until the last request of the page has its answer. */
const masked = new Set<{ page?: Page }>()

const sessionEnded = '登录失效，请重新登录'

/** Asks the platform; the body of a POST is JSON. */
export async function request<T = unknown>(
  path: string,
  data: Payload = {},
  method: Method = 'GET',
  loading = false,
): Promise<T> {
  if (loading) showLoading()
  return ask<T>(path, data, method, 'json', loading)
}

/** Like `request`, with a form as the body of a POST. What the app asks `quietly` fails without a word. */
export async function requestParam<T = unknown>(
  path: string,
  data: object = {},
  method: Method = 'GET',
  loading = false,
  quietly = false,
): Promise<T> {
  if (loading) showLoading()
  return ask<T>(path, data, method, 'form', loading, quietly)
}

/** Like `request` under a mask that the caller has put up: it only takes the mask away. */
export function requestAsync<T = unknown>(
  path: string,
  data: Payload = {},
  method: Method = 'GET',
  loading = false,
): Promise<T> {
  return ask<T>(path, data, method, 'json', loading)
}

/** Like `requestAsync`, with a form as the body of a POST. */
export function requestAsyncParam<T = unknown>(
  path: string,
  data: object = {},
  method: Method = 'GET',
  loading = false,
): Promise<T> {
  return ask<T>(path, data, method, 'form', loading)
}

type LoginReply = Partial<LoginAnswer> & { error_code?: number; error_description?: string; msg?: string }

/** The login request: the app shows who it is, as there is no user yet. */
export async function login(data: object, loading = false): Promise<LoginAnswer> {
  if (loading) showLoading()
  const { status, answer } = await askToLogIn(data).finally(() => loading && hideLoading())
  if (status !== 200) return fail(statusKind(status), troubleOf(status, answer?.msg))
  if (Number(answer?.error_code) === 400) return fail('refused', answer?.error_description || serverTrouble)
  if (!answer?.access_token) return fail('status', serverTrouble)
  return answer as LoginAnswer
}

/** Whether this would log its user in. Nobody is told when it doesn't, and no session is kept. */
export async function opensSession(data: object): Promise<boolean> {
  const { status, answer } = await askToLogIn(data)
  if (!answer || statusKind(status) === 'unclear') throw new RequestFailure('unclear')
  return !!answer.access_token
}

async function askToLogIn(data: object) {
  const { status, text } = await send(`${baseIp}blade-auth/oauth/token`, {
    method: 'POST',
    headers: {
      Authorization: `Basic ${clientCredentials}`,
      'Content-Type': 'application/x-www-form-urlencoded',
      'Access-Control-Max-Age': '-1',
    },
    body: formText(data),
  })
  return { status, answer: parseAnswer<LoginReply>(text) }
}

/** The token of this window's user. A window that has slept through another user's login learns of it here. */
export function ownToken(): string {
  return restartIfReplaced() ? fail('expired', sessionEnded) : getStorage('access_token')
}

export function authorisedHeaders(token: string): Record<string, string> {
  return { 'blade-auth': `bearer ${token}`, 'Access-Control-Max-Age': '1800' }
}

async function ask<T>(
  path: string,
  data: Payload,
  method: Method,
  bodyKind: 'json' | 'form',
  loading: boolean,
  quietly = false,
): Promise<T> {
  const told = (trouble: string) => (quietly ? '' : trouble)
  const asked = { page: topPage.value }
  if (loading) masked.add(asked)
  const body = method === 'POST' ? bodyOf(data, bodyKind) : undefined
  try {
    const sent = sendAuthorised(path, data, method, bodyKind, body, told(serverTrouble))
    const { token, status, text } = await sent.finally(() => loading && unmask(asked))
    const answer = parseAnswer<Envelope<T>>(text)
    if (status !== 200) return fail(statusKind(status), told(troubleOf(status, answer?.msg)))
    if (!answer) return fail('unclear', told(serverTrouble))
    if (Number(answer.code) === 401) return endSession(token, method)
    if (Number(answer.code) !== 200) return fail('refused', told(answer.msg || serverTrouble))
    if (body) settle(body)
    return answer.data as T
  } catch (failure) {
    if (failure instanceof RequestFailure) failure.carried = body
    throw failure
  }
}

/** The mask on another page than the one that asked stands for something else. */
function unmask(answered: { page?: Page }): void {
  masked.delete(answered)
  const { page } = answered
  if (page === topPage.value && ![...masked].some((other) => other.page === page)) hideLoading()
}

const bodyOf = (data: Payload, kind: 'json' | 'form') =>
  kind === 'form'
    ? formText(data as object)
    : withoutMarks(typeof data === 'string' ? data : JSON.stringify(data))

async function sendAuthorised(
  path: string,
  data: Payload,
  method: Method,
  bodyKind: 'json' | 'form',
  body: string | undefined,
  transportText: string,
) {
  const token = ownToken()
  const headers = authorisedHeaders(token)
  let url = baseIp + path
  if (method === 'GET') {
    const query = formText(data as object)
    if (query) url += `${path.includes('?') ? '&' : '?'}${query}`
  } else {
    headers['Content-Type'] = bodyKind === 'form' ? 'application/x-www-form-urlencoded' : 'application/json'
  }
  return { token, ...(await send(url, { method, headers, body }, transportText)) }
}

const troubleOf = (status: number, msg?: string) => (status === 400 && msg) || statusText(status)

/**
 * The login page opens over the page whose session has ended, so that what was typed there is still there after the
 * next login. Of several requests that end together, one opens it. Who works offline is led there to send something
 * only: what pages ask for by themselves doesn't interrupt a capture.
 */
export function endSession(token: string, method: Method): never {
  const needsLogin = method === 'POST' || !isOffline()
  if (needsLogin && getStorage('access_token') === token) {
    removeStorage('access_token')
    if (topPage.value?.route !== 'pages/login/login') {
      closeOverlay()
      navigateTo('pages/login/login')
    }
  }
  return fail('expired', sessionEnded)
}

function formText(data: object): string {
  const fields = Object.entries(data).filter(([, value]) => value !== undefined)
  return new URLSearchParams(fields.map(([name, value]) => [name, String(value ?? '')])).toString()
}
