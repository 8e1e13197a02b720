import { useDraft, type Started } from '@/blocks/records'
import { getStorage } from '@/platform/storage'
import { taskTypes } from './assignment'
import type { SafetyCheck } from './safety-check'

export const projectType = '澜岫项目'

/**
 * The user's open check of the kind or assignment that the list has asked for; its form and the page of its items both
 * take it from here. Once the platform has made the check, it stays open until its items are sent: its id is the one
 * way back to their answers.
 */
export function useOpenCheck(): Started<SafetyCheck> {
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
  return useDraft(blank.sourceId || 'self', blank, { form: 'safety check' })
}
