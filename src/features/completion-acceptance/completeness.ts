import { watch } from 'vue'
import { passOverRefusal, request, serverTrouble } from '@/common/helper'
import { tellUser } from '@/platform/dialogs'
import { useLeave, useSeen } from '@/platform/pages'

/**
 * Only a complete project is accepted. The platform is asked as soon as the page has a project, and the page is left
 * when it says no. The tap that sends has the answer among its steps, and asks again while there is none:
 *
 *     const isComplete = useCompleteness(() => form.record.projectId)
 *     const create = () => once(isComplete, send)
 */
export function useCompleteness(projectId: () => string): () => Promise<boolean> {
  const leave = useLeave()
  const seen = useSeen()
  /** The project that the platform counts as complete. */
  let complete = ''

  watch([projectId, seen], ([, isSeen]) => isSeen && isComplete(), { immediate: true })

  async function isComplete(): Promise<boolean> {
    const asked = projectId()
    if (!asked || asked === complete) return true
    const query = { projectId: asked }
    const answer = await request<{ isComplete?: boolean; msg?: string } | null>(
      'project/project/isComplete',
      query,
      'GET',
      true,
    ).catch(passOverRefusal)
    if (answer?.isComplete) complete = asked
    if (answer?.isComplete !== false) return true
    if (seen.value && asked === projectId()) {
      await tellUser(answer.msg || serverTrouble)
      leave()
    }
    return false
  }

  return isComplete
}
