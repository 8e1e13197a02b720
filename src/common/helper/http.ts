import { fetchPatiently } from '@/platform/time-limit'
import { RequestFailure } from './failure'
import { followUpload, isLineDead } from './line'
import { showToast } from './toast'

export const serverTrouble = '服务器异常请稍后再试'

const statusTexts: Record<number, string> = {
  404: '访问的资源不存在',
  405: '不允许的请求方法',
  500: serverTrouble,
}

/** What stands between the phone and the platform says so when it has got no answer either. */
const gatewayStatuses = [502, 503, 504]

export const statusKind = (status: number) => (gatewayStatuses.includes(status) ? 'unclear' : 'status')

export const statusText = (status: number) => statusTexts[status] ?? '未知错误请稍后重试'

/** Tells the user why a request failed, if there is a text for that, and ends it. */
export function fail(kind: RequestFailure['kind'], text: string): never {
  if (text) showToast(text)
  throw new RequestFailure(kind)
}

/** Sends and reads one request; an answer that stops arriving is none. */
export async function send(
  url: string,
  init: RequestInit,
  transportText = serverTrouble,
): Promise<{ status: number; text: string }> {
  const hasSignal = navigator.onLine
  try {
    // Through its cache, a browser lets a repeated question wait behind the earlier one that hangs.
    const response = await fetchPatiently(url, { ...init, cache: 'no-store' })
    return { status: response.status, text: await response.text() }
  } catch {
    return fail(hasSignal ? 'transport' : 'offline', transportText)
  }
}

export interface Sending {
  /** Tells the user that no answer came. */
  transportText?: string
  /** Hears how far it is, from 0 to 1. */
  onProgress?: (done: number) => void
  /** Whether nobody has any use for the file any more: its upload ends, and nobody is told. */
  isUnwanted?: () => boolean
}

/** Sends a file, which may take long on a thin line: it is given up only when nothing moves any more. */
export async function sendFile(
  url: string,
  headers: Record<string, string>,
  form: FormData,
  { transportText = serverTrouble, onProgress, isUnwanted = () => false }: Sending,
): Promise<{ status: number; text: string }> {
  // `fetch` doesn't tell that an upload moves.
  const transfer = new XMLHttpRequest()
  transfer.open('POST', url)
  for (const [name, value] of Object.entries(headers)) transfer.setRequestHeader(name, value)
  const upload = followUpload()
  transfer.upload.onprogress = ({ loaded, total }) => upload.move(loaded, total)
  const timer = setInterval(() => {
    onProgress?.(upload.share())
    if (isLineDead() || isUnwanted()) transfer.abort()
  }, 1000)
  await new Promise((ended) => {
    transfer.onloadend = ended
    transfer.send(form)
  })
  clearInterval(timer)
  const { status, responseText: text } = transfer
  upload.end(!!status)
  if (status) return { status, text }
  if (isUnwanted()) throw new RequestFailure('transport')
  return fail('transport', transportText)
}

/** The parsed answer, or undefined for a text that is no JSON object. */
export function parseAnswer<T extends object>(text: string): Partial<T> | undefined {
  try {
    const answer: unknown = JSON.parse(text)
    return answer && typeof answer === 'object' ? answer : undefined
  } catch {
    return undefined
  }
}
