import { useDraft, type Started } from '@/blocks/records'
import { RequestFailure } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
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

/**
 * Nobody can tell whether the platform has the items of a check whose answer got lost. Where it refuses the check
 * afterwards it most likely has them, and would refuse it for good: so its user can let go of it.
 */
export async function letGoOf(check: Started<SafetyCheck>, refusal: unknown): Promise<void> {
  const isRefused = refusal instanceof RequestFailure && refusal.kind === 'refused'
  const question = '平台没有接收。上次提交的检查可能已经成功，是否结束这次检查？结束后，填写的内容将被清除。'
  const mayBeOver = isRefused && check.unansweredSince
  if (!mayBeOver || !(await askUser(question, { confirmText: '结束检查' }))) throw refusal
  check.drop()
}
