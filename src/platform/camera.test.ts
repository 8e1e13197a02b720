/*
 * Runs the choosers against a stubbed `click` on file inputs, which notes the `accept` text and
 * hands over a file of the given type at once.
 */
import { expect, test, vi } from 'vitest'
import { choosePhoto, chooseVideo, photoFromAlbum, recordVideo } from './camera'
import { hideToast, shownTexts } from './dialogs'

/** Chooses this file, and tells what was accepted. */
function answerWith(type: string) {
  const accepted: string[] = []
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(function (this: HTMLInputElement) {
    accepted.push(this.accept)
    // An own property hides the prototype's read-only `files`, which `chooseFiles` reads on
    // `change`.
    Object.defineProperty(this, 'files', { value: [new File(['1'], 'a', { type })] })
    this.dispatchEvent(new Event('change'))
  })
  return accepted
}

test('who may choose between camera and album is offered both, and gets nothing but what was asked for', async () => {
  const accepted = answerWith('video/mp4')
  expect(await chooseVideo()).toBeTruthy()
  expect(await recordVideo()).toBeTruthy()
  expect(shownTexts.toast).toBe('')
  expect(await choosePhoto()).toBeUndefined()
  expect(shownTexts.toast).toBe('请选择照片')
  hideToast()

  // Some phones don't tell what a file is.
  answerWith('')
  expect(await choosePhoto()).toBeTruthy()
  expect(await photoFromAlbum()).toBeTruthy()
  // The second `answerWith` brought a new list into use, so the last two calls don't appear in
  // this one.
  expect(accepted).toEqual(['video/*,android/allowCamera', 'video/*', 'image/*,android/allowCamera'])
})
