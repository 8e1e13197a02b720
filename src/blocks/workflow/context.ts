import { navigateTo, redirectTo, type Query } from '@/platform/pages'
import { setStorage } from '@/platform/storage'

/** The task that a list opens. Its page takes these when it is created, and nobody removes them. */
interface TaskContext {
  category: string
  taskId: string
  taskName: string
  processInstanceId: string
  businessId: string
  projectName: string
}

declare module '@/platform/storage' {
  interface Stored extends TaskContext {
    /** The project whose tasks are listed. */
    PROJECT_ID_TEMP: string
  }
}

/** Leaves the named fields of a task for the page that opens next; the others keep what they were. */
export function handOnTask<K extends keyof TaskContext>(task: Pick<TaskContext, K>, ...keys: K[]): void {
  for (const key of keys) setStorage(key, task[key])
}

/** Opens the list of a project's open tasks. The project is part of its address: below may stand that of another one. */
export function openTasksOf(projectId: string, open: (url: string, query: Query) => void = navigateTo): void {
  setStorage('PROJECT_ID_TEMP', projectId)
  open('pages/task/projecttasklist', { projectId })
}

/**
 * Goes on with the task of a record, from a page that has nothing left to do. The task's page looks for it among the
 * tasks of the project, as no inbox has named it.
 */
export function openTaskOf(page: string, businessId: string, projectId: string): void {
  const task = { category: '', taskId: '', taskName: '', processInstanceId: '', businessId, projectName: '' }
  handOnTask(task, 'category', 'taskId', 'taskName', 'processInstanceId', 'businessId', 'projectName')
  setStorage('PROJECT_ID_TEMP', projectId)
  redirectTo(page, { projectId })
}
