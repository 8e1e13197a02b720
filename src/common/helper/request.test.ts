/*
 * Runs form requests against a stubbed `fetch` and reads the toast that each failure leaves. The
 * toast is cleared after each test, as a text left over would fail the next quiet request.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { hideToast, shownTexts } from '@/platform/dialogs'
import { requestParam } from './request'

afterEach(() => {
  vi.unstubAllGlobals()
  hideToast()
})

/**
 * Functions, because each row asks twice and the body of a `Response` can be read only once.
 */
const answers: [string, () => Promise<Response>][] = [
  ['服务器异常请稍后再试', () => Promise.reject(new TypeError('lost'))],
  ['服务器异常请稍后再试', () => Promise.resolve(new Response('', { status: 500 }))],
  ['服务器异常请稍后再试', () => Promise.resolve(new Response('<html>'))],
  ['项目没有坐标', () => Promise.resolve(Response.json({ code: 400, msg: '项目没有坐标' }))],
]

test.each(answers)('who waits for an answer hears %s, and nobody else', async (text, answer) => {
  vi.stubGlobal('fetch', answer)
  await expect(requestParam('measure', {}, 'POST', false, true)).rejects.toThrow()
  expect(shownTexts.toast).toBe('')
  await expect(requestParam('measure', {}, 'POST')).rejects.toThrow()
  expect(shownTexts.toast).toBe(text)
})
