import { request, showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { sendOnce } from '@/common/sending'
import { useLeave } from '@/platform/pages'

/**
 * Hands in a record that no task waits for, once, and goes back to its list. The steps check it, ask, and send it by
 * `lookedUp` or `askedFirst`; one that answers false ends them.
 */
export function useSubmit<R>(form: { sent: () => void }, ...steps: ((record: R) => unknown)[]) {
  const leave = useLeave()
  const once = sendOnce()
  return async (record: R) => {
    if (!(await once(...steps.map((step) => () => step(record))))) return
    form.sent()
    showToast('添加成功')
    askReload()
    leave(500)
  }
}

/** Posts to a path that answers nothing when it has not taken the record. */
export async function addRecord(path: string, record: object): Promise<boolean> {
  const isTaken = (await request(path, record, 'POST', true)) != null
  if (!isTaken) showToast('添加失败！')
  return isTaken
}
