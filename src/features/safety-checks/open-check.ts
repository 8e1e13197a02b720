import { watch } from 'vue'
import { useDraft, useNewRecord, type Started } from '@/blocks/records'
import { getStorage } from '@/platform/storage'
import { taskTypes } from './assignment'
import { finishedCheckId, type SafetyCheck } from './safety-check'

export const projectType = '澜岫项目'

/**
 * The form of the check that the list has asked for. Its draft outlasts its own submission and goes only with the
 * check's items: the id in it is the one way back to the answers of a check that was interrupted.
 */
export function useCheckDraft(): Started<SafetyCheck> {
  const taskType = getStorage('taskType') || taskTypes.self
  const hasProject = taskType === taskTypes.project
  const blank: SafetyCheck = {
    id: '',
    projectName: hasProject ? getStorage('projectName') : '',
    projectId: hasProject ? getStorage('projectId') : '',
    sourceId: taskType === taskTypes.self ? '' : getStorage('id'),
    taskType,
    checkName: '',
    checkRole: '',
    checkPic: '',
    projectType,
    ticked: ['安全检查项'],
    values: {},
    check3: '',
  }
  const form = blank.sourceId ? useDraft(blank.sourceId, blank) : useNewRecord(blank)
  watch(finishedCheckId, (id) => {
    if (id !== form.record.id) return
    form.record.id = ''
    form.sent()
  })
  return form
}
