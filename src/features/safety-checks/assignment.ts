/** What a check comes from: an assignment for one project, one for a number of checks, or the user's own will. */
export const taskTypes = { project: 1, quantity: 2, self: 3 } as const

/** A check, or a number of them, that the platform asks of the user. */
export interface Assignment {
  id: string
  /** The project's name. */
  name?: string
  projectId?: string
  checkDesc?: string
  /** The deadline. */
  taskTime?: string
  createTime?: string
  /** Of a quantity task: how many checks are asked for, done and left. */
  taskNum?: number
  finishNum?: number
  leftNum?: number
  /** Of a project task: 1 open, 2 finished. */
  finishFlag?: number | string
}

declare module '@/platform/storage' {
  interface Stored {
    /** The kind of the check that is about to start, and the id of its assignment. */
    taskType: number
    id: string
  }
}
