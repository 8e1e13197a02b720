/*
 * Runs both file helpers with sharing, `window.open`, link clicks and `fetch` replaced, so that
 * each way out can be counted or made to fail. Results are read from the shared names, the open
 * dialogs and the toast.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerDialog, dialogs, hideToast, shownTexts } from '@/platform/dialogs'
import { downloadFile, openDocument } from './download'

const share = vi.fn<(data: ShareData) => Promise<void>>()
const open = vi.fn(() => ({}) as Window)
const save = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()

const failure = (name: string) => new DOMException('', name)
const sharedNames = () => share.mock.calls.map(([{ files }]) => files![0].name)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('%PDF')))
  vi.stubGlobal('open', open)
  // `mockReset` also drops rejections still queued by an earlier test; after it, sharing succeeds
  // unless a test says otherwise.
  Object.assign(navigator, { standalone: true, share: share.mockReset().mockResolvedValue() })
  hideToast()
})
afterEach(() => {
  // Set by plain assignment, so `unstubAllGlobals` would not undo it.
  Object.assign(navigator, { standalone: undefined })
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('an app on an iPhone’s home screen hands files to the phone’s own sheet, and is never covered by one', async () => {
  for (const [load, name] of [
    [downloadFile, 'a.pdf'],
    [downloadFile, 'a.docx'],
    [openDocument, 'b.pdf'],
    [openDocument, 'b.docx'],
  ] as const) {
    await load(`https://files.example/${name}`)
    await vi.advanceTimersByTimeAsync(2000)
  }
  expect(sharedNames()).toEqual(['a.pdf', 'a.docx', 'b.pdf', 'b.docx'])
  expect([open, save].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
})

test('the sheet gets a new tap when the last is too long ago, and closing it is no failure', async () => {
  // Queued in order: the first share lacks a fresh tap, the second ends as if the user had closed
  // the sheet.
  share.mockRejectedValueOnce(failure('NotAllowedError')).mockRejectedValueOnce(failure('AbortError'))
  // Not awaited yet, as it stays pending until the dialog is answered.
  const downloaded = downloadFile('https://files.example/a.pdf')
  await vi.waitFor(() => expect(dialogs[0]).toMatchObject({ title: '打开附件', message: 'a.pdf' }))
  answerDialog(true)
  await downloaded
  expect([sharedNames(), dialogs.length, shownTexts.toast]).toEqual([['a.pdf', 'a.pdf'], 0, ''])

  // An error of neither kind brings no second try, only the toast.
  share.mockRejectedValueOnce(new TypeError())
  await downloadFile('https://files.example/a.xyz')
  expect(shownTexts.toast).toBe('手机无法打开这个文件')
})
