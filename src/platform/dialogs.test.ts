import { expect, test } from 'vitest'
import { answerDialog, askUser, backOutOfDialog, dialogs, DialogWithdrawn, withdrawDialogs } from './dialogs'

test('a choice of deeds stands under the back key, and is put once for each thing that needs it', async () => {
  const answers = [1, 2].map(() => askUser('上传失败', { confirmText: '重新上传', cancelText: '放弃' }))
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
