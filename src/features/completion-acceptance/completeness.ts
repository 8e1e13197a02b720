import { watch } from 'vue'
import { doWithout, request, serverTrouble } from '@/common/helper'
import { tellUser } from '@/platform/dialogs'
import { useLeave, useSeen } from '@/platform/pages'

/**
 * Only a complete project is accepted. The platform is asked as soon as the page has a project, and the page is left
 * when it says no. The tap that sends has the answer among its steps, and asks again while there is none:
 *
 *     const isComplete = useCompleteness(() => form.record.projectId, form.drop)
 *     const create = () => once(isComplete, send)
 *
 * `drop` clears a form that waits for its user: it would come back with the same project, and be left again.
 */
export function useCompleteness(projectId: () => string, drop?: () => void): () => Promise<boolean> {
  const leave = useLeave()
  const seen = useSeen()
  /** The project that the platform counts as complete. */
  let completeId = ''

  watch([projectId, seen], ([, isSeen]) => isSeen && isComplete(), { immediate: true })

  async function isComplete(): Promise<boolean> {
    const asked = projectId()
    if (!asked || asked === completeId) return true
    const answer = await requestCompleteness(asked).catch(doWithout)
    if (answer?.isComplete) completeId = asked
    if (answer?.isComplete !== false) return true
    if (seen.value && asked === projectId()) {
      await tellUser(answer.msg || serverTrouble)
      drop?.()
      leave()
    }
    return false
  }

  return isComplete
}

const requestCompleteness = (projectId: string) =>
  request<{ isComplete?: boolean; msg?: string } | null>(
    'project/project/isComplete',
    { projectId },
    'GET',
    true,
  )
