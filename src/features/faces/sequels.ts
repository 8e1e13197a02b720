import { handOnTask } from '@/blocks/workflow/context'
import type { TodoTask } from '@/blocks/workflow/routes'
import { request, showToast } from '@/common/helper'
import { same } from '@/common/util'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/** Where a sign-in goes on when its people are known, by their faces or through a meeting. */

export function openSignInForm(id: string): void {
  setStorage('singinId', id)
  navigateTo('pages/apps/jsgl/signin_in_edit')
}

export function openProjectTasks(projectId: string): void {
  setStorage('PROJECT_ID_TEMP', projectId)
  navigateTo('pages/task/projecttasklist')
}

/** Opens the user's task about this sign-in, never the one that happened to be open last. */
export async function openSignInTask(id: string, projectId: string): Promise<void> {
  const query = { projectName: '', projectId }
  const open = await request<{ records?: TodoTask[] } | null>('blade-flow/work/todo-list', query, 'GET', true)
  const task = open?.records?.find(
    ({ processDefinitionKey, businessId }) =>
      processDefinitionKey === 'DailyOpention' && same(businessId, id),
  )
  if (!task) {
    showToast('未找到该打卡的待办任务')
    return openProjectTasks(projectId)
  }
  handOnTask(task, 'category', 'taskId', 'taskName', 'processInstanceId', 'businessId', 'projectName')
  navigateTo('pages/task/jsgl/js_signin_in_handle')
}
