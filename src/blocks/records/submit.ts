import { request, showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { sendOnce } from '@/common/sending'
import { useLeave } from '@/platform/pages'

/**
 * Hands in a record that no task waits for, once, and goes back to its list. `post` checks and sends it, and answers
 * whether it was taken.
 */
export function useSubmit<R>(form: { sent: () => void }, post: (record: R) => Promise<boolean> | boolean) {
  const leave = useLeave()
  const send = sendOnce()
  return (record: R) =>
    send(async () => {
      if (!(await post(record))) return false
      form.sent()
      showToast('添加成功')
      askReload()
      leave(500)
    })
}

/** Posts to a path that answers nothing when it has not taken the record. */
export async function addRecord(path: string, record: object): Promise<boolean> {
  const isTaken = (await request(path, record, 'POST', true)) != null
  if (!isTaken) showToast('添加失败！')
  return isTaken
}
