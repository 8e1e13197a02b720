/*
 * Runs a submission in a fixed order: checks, request, then the caller's `sent`, the reload
 * request and the way back. A failed check or an empty answer ends it early, so `sent` runs only
 * after the platform has answered.
 */
import { passes, type Check } from '@/common/checks'
import { request, showToast } from '@/common/helper'
import { askReload } from '@/common/reload'
import { sendOnce } from '@/common/sending'
import { useLeave } from '@/platform/pages'

interface Submission<R> {
  path: string
  checks: (record: R) => Check<R>[]
  written: (record: R) => object
  sent: () => void
}

/** Hands in a record that no task waits for, and goes back to its list. */
export function useSubmit<R>({
  path,
  checks,
  written,
  sent,
}: Submission<R>): (record: R) => Promise<boolean> {
  const leave = useLeave()
  const send = sendOnce()
  return (record) =>
    send(async () => {
      // The checks are built from the record at each attempt, so they fit its current state.
      if (!passes(record, checks(record))) return false
      if ((await request(path, written(record), 'POST', true)) == null) {
        showToast('添加失败！')
        return false
      }
      sent()
      showToast('添加成功')
      askReload()
      leave(500)
    })
}
