/*
 * Checks how dialogs end: by an answer, by withdrawal, or with the page they stand over. The tests
 * share one list of dialogs, and the last one's counts rely on the earlier ones having emptied it.
 */
import { expect, test } from 'vitest'
import {
  answerDialog,
  askUser,
  backOutOfDialog,
  dialogs,
  DialogWithdrawn,
  tellUser,
  withdrawDialogs,
} from './dialogs'
import { configurePages, navigateBack, navigateTo, reLaunch } from './pages'

test('a choice of deeds stands under the back key, and is put once for each thing that needs it', async () => {
  const answers = [1, 2].map(() => askUser('上传失败', { confirmText: '重新上传', cancelText: '放弃' }))
  // True only says that a dialog is open: with a `cancelText` the key answers nothing, so both
  // still wait.
  expect(backOutOfDialog()).toBe(true)
  answerDialog(true)
  answerDialog(false)
  expect(await Promise.all(answers)).toEqual([true, false])
  expect(backOutOfDialog()).toBe(false)
})

test('a dialog that is withdrawn counts neither as yes nor as no', async () => {
  const answer = askUser('确定关闭会议吗？')
  withdrawDialogs()
  await expect(answer).rejects.toBeInstanceOf(DialogWithdrawn)
  expect(dialogs).toHaveLength(0)
})

test('a page that goes takes its dialogs along, but for those about the phone', async () => {
  configurePages({ routes: { list: {}, form: {}, album: {} }, tabs: [], entry: '' })
  reLaunch('list')
  navigateTo('form')
  // The expectation is attached before the page goes, so the rejection finds a handler.
  const answer = expect(askUser('确定要删除吗？')).rejects.toBeInstanceOf(DialogWithdrawn)
  void tellUser('手机存储空间不足', { lasting: true })
  navigateTo('album')
  navigateBack()
  expect(dialogs).toHaveLength(2)
  navigateBack()
  await answer
  expect(dialogs.map(({ message }) => message)).toEqual(['手机存储空间不足'])
})
