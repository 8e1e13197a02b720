import { onScopeDispose } from 'vue'
import '@/common/session'
import { getToday } from '@/common/dates'
import { onHide, usePage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'

interface Draft {
  userId: string
  day: string
  entered: unknown
}

declare module '@/platform/storage' {
  interface Stored {
    /** What was being entered on the pages of these routes when the app went to the background. */
    drafts: Record<string, Draft>
  }
}

/**
 * A phone may end an app that is in the background. When it has, the next page of this route gets back what the same
 * user was entering today; whoever leaves the page leaves nothing behind.
 *
 *     const left = useDraft(() => ({ plan, project: project.value }))
 */
export function useDraft<T>(entered: () => T): T | undefined {
  const { route } = usePage()
  const userId = getStorage('user_id')
  const left = keep(undefined)

  onHide(() => keep({ userId, day: getToday(), entered: entered() }))
  onScopeDispose(() => keep(undefined))

  /** Changes the draft of this route, and tells the one that was there. */
  function keep(draft: Draft | undefined): Draft | undefined {
    const { [route]: before, ...others } = getStorage('drafts') || {}
    setStorage('drafts', draft ? { ...others, [route]: draft } : others)
    return before
  }

  return left?.userId === userId && left.day === getToday() ? (left.entered as T) : undefined
}
