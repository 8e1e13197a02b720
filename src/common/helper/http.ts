import { showToast } from './toast'
import { RequestFailure } from './failure'

const timeOut = 60_000

export const serverTrouble = '服务器异常请稍后再试'

const statusTexts: Record<number, string> = {
  404: '访问的资源不存在',
  405: '不允许的请求方法',
  500: serverTrouble,
}

export const statusText = (status: number) => statusTexts[status] ?? '未知错误请稍后重试'

/** Tells the user why a request failed, and ends it. */
export function fail(kind: RequestFailure['kind'], text: string): never {
  showToast(text)
  throw new RequestFailure(kind)
}

/** Sends and reads one request; an answer that doesn't come in time is none. */
export async function send(
  url: string,
  init: RequestInit,
  transportText = serverTrouble,
): Promise<{ status: number; text: string }> {
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(), timeOut)
  try {
    // Through its cache, a browser lets a repeated question wait behind the earlier one that hangs.
    const response = await fetch(url, { ...init, cache: 'no-store', signal: limit.signal })
    return { status: response.status, text: await response.text() }
  } catch {
    return fail('transport', transportText)
  } finally {
    clearTimeout(timer)
  }
}

export interface Sending {
  /** Tells the user that no answer came. */
  transportText?: string
  /** Hears how far it is, from 0 to 1. */
  onProgress?: (done: number) => void
}

/** Sends a file, which may take long on a bad connection: only when it stops moving is it given up. */
export async function sendFile(
  url: string,
  headers: Record<string, string>,
  form: FormData,
  { transportText = serverTrouble, onProgress }: Sending,
): Promise<{ status: number; text: string }> {
  // `fetch` doesn't tell that an upload moves.
  const transfer = new XMLHttpRequest()
  transfer.open('POST', url)
  for (const [name, value] of Object.entries(headers)) transfer.setRequestHeader(name, value)
  const started = performance.now()
  transfer.timeout = timeOut
  transfer.upload.onprogress = ({ loaded, total }) => {
    transfer.timeout = performance.now() - started + timeOut
    onProgress?.(loaded / total)
  }
  await new Promise((ended) => {
    transfer.onloadend = ended
    transfer.send(form)
  })
  const { status, responseText: text } = transfer
  return status ? { status, text } : fail('transport', transportText)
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
