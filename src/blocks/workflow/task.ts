import { reactive, toRefs } from 'vue'
import { isUnjudged } from '@/blocks/forms/judging'
import { useRecord, type Loaded, type RecordOptions } from '@/blocks/records'
import type { Deed } from '@/blocks/records/action'
import { check, passes, type Check } from '@/common/checks'
import { request, requestParam, showToast } from '@/common/helper'
import { lookedUp } from '@/common/lost-answer'
import { sendOnce } from '@/common/sending'
import { isChosen, listOf, same } from '@/common/util'
import { askUser } from '@/platform/dialogs'
import { returnTo, useLeave, usePage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { openTasksOf } from './context'
import type { TodoTask } from './task-pages'

/**
 * Every page that decides a task stands on `useTask` and `TaskPage`; what is its own are its fields, its checks and
 * what it sends:
 *
 *     <script setup lang="ts">
 *     const task = useTask<Plan>('orvex/js/dailywork/detail')
 *
 *     const reject: TaskAction<Plan> = {
 *       text: '不同意',
 *       deed: 'refuse',
 *       checks: [needed('auditCause', '请填写审核意见'), nextPerson((plan) => plan.createUser)],
 *       send: ({ auditCause, createUser }) => ({
 *         comment: auditCause,
 *         variables: { auditCause, constructUser: getTaskUser(createUser) },
 *       }),
 *     }
 *     const actions = (plan: Plan) => (same(plan.status, 4) ? [approve, reject] : [closePage])
 *     </script>
 *
 *     <template>
 *       <TaskPage v-slot="{ record }" :task="task" title="(建设)取消作业计划" :actions="actions">
 *         <FormFields :record="record" :fields="fields" :checks="reject.checks" />
 *       </TaskPage>
 *     </template>
 *
 * The page of a finished task is `FinishedTask`.
 */

/** What ends a step. Only the keys that are given here travel: the way back of most steps is one without a flag. */
export interface StepEnd {
  flag?: 'ok' | 'fail' | 'unOk'
  comment?: string
  variables?: Record<string, unknown>
  processEntityId?: string
  checkType?: string
}

/** What follows a step that was sent; by default the page goes back once its toast has been read. */
export type AfterSend = (leave: ReturnType<typeof useLeave>) => unknown

/** A button of the page. Without `send`, `end` and `run` it leaves the page. */
export interface TaskAction<R> {
  text: string
  deed: Deed
  /** The first that fails tells its text, and nothing is sent. */
  checks?: Check<R>[]
  /** A last question or notice after the checks; nothing is sent when it answers false. */
  before?: (record: R) => unknown
  /** Ends the step with this. */
  send?: (record: R) => StepEnd
  /** Ends the step by a request of its own; false when that was not taken. */
  end?: (record: R) => Promise<boolean | void>
  after?: AfterSend
  /** Does something that doesn't end the step, such as to save it for later; never twice at a time. */
  run?: (record: R) => unknown
}

type TaskIds = Pick<TodoTask, 'taskId' | 'taskName' | 'processInstanceId' | 'businessId'>

export interface Task<R> extends Loaded<R>, Readonly<TaskIds> {
  /** The task was looked for, and this user has none. */
  readonly missing: boolean
  act: (action: TaskAction<R>) => Promise<void>
  transfer: (userId: string) => Promise<unknown>
}

export interface TaskOptions<R> extends RecordOptions<R> {
  /** What a second tap is told after the step has been sent. */
  busy?: string
  /** Looks for the task, where no inbox has named it. Null where this user has none; undefined where nobody can tell. */
  find?: () => Promise<TaskIds | null | undefined>
}

/** The task that was opened last, with its record. `detail` is the path of the record, or asks for it by its id. */
export function useTask<R extends object>(
  detail: string | ((businessId: string) => Promise<R | null | undefined>),
  { busy = '任务已提交，请勿重复提交', find = finderOfPage(), ...options }: TaskOptions<R> = {},
): Task<R> {
  const leave = useLeave()
  const once = sendOnce(busy)
  const endStep = lookedUp(isStepOver)
  const listedProject = getStorage('PROJECT_ID_TEMP')
  const ids = reactive({ ...(find ? noTask : storedTask()), missing: false })
  const source = useRecord<R>(() => ids.businessId, askForRecord, { step: () => ids.taskId, ...options })

  async function askForRecord() {
    if (find && !ids.taskId) {
      const found = await find()
      const { taskId, taskName, processInstanceId, businessId } = found ?? noTask
      Object.assign(ids, { taskId, taskName, processInstanceId, businessId, missing: !found })
    }
    if (!ids.businessId) return undefined
    return typeof detail === 'string' ? requestTaskRecord<R>(detail, ids.businessId) : detail(ids.businessId)
  }

  /** What has been decided or handed over is no longer among the user's open tasks. */
  async function isStepOver() {
    const isThis = ({ taskId }: TaskIds) => same(taskId, ids.taskId)
    const open = await (find ? find() : findTask(listedProject, isThis))
    return open === null || (!!open && !isThis(open))
  }

  /** Owns the way from the tap to the answer: whatever an action asks or sends, the page is held until it is done. */
  async function act({ checks = [], before, send, end, after = goBack, run }: TaskAction<R>) {
    const { record } = source
    if (!record) return
    if (run) return void (await once(async () => Promise.resolve(run(record)).then(() => false)))
    if (!send && !end && !checks.length) return leave()
    const carried = send && (() => send(record))
    const isTaken = await once(
      () => passes(record, checks, carried),
      () => before?.(record),
      () => (carried ? completeTask(carried()) : (end?.(record) ?? false)),
    )
    if (isTaken) goOn(after)
  }

  function goOn(after: AfterSend) {
    source.sent()
    void after(leave)
  }

  async function completeTask(completion: StepEnd) {
    const { taskId, processInstanceId } = ids
    const step = { taskId, processInstanceId, ...completion }
    await endStep(() => request('blade-flow/work/complete-task', step, 'POST', true))
    showToast('操作成功')
  }

  async function transfer(userId: string) {
    const { taskId, processInstanceId } = ids
    const isTaken = await once(async () => {
      const handover = { userId, taskId, processInstanceId }
      await endStep(() => requestParam('blade-flow/work/transfer-task', handover, 'POST', true))
      showToast('转派成功')
    })
    if (isTaken) goOn(goBack)
  }

  return reactive({ ...toRefs(source), ...toRefs(ids), act, transfer }) as Task<R>
}

const noTask: TaskIds = { taskId: '', taskName: '', processInstanceId: '', businessId: '' }

const storedTask = (): TaskIds => ({
  taskId: getStorage('taskId'),
  taskName: getStorage('taskName'),
  processInstanceId: getStorage('processInstanceId'),
  businessId: getStorage('businessId'),
})

/** A page that `openTaskOf` has opened knows its record and its project, and no more. */
function finderOfPage(): TaskOptions<unknown>['find'] {
  const { projectId } = usePage().query
  if (projectId === undefined) return undefined
  const id = getStorage('businessId')
  return () => findTask(projectId, ({ businessId }) => same(businessId, id))
}

/** The user's open tasks in a project; undefined where the platform names no list. */
export async function requestOpenTasks(projectId: string): Promise<TodoTask[] | undefined> {
  if (!projectId) return undefined
  const query = { projectName: '', projectId }
  const answer = await request<{ records?: TodoTask[] } | null>('blade-flow/work/todo-list', query)
  return Array.isArray(answer?.records) ? listOf(answer.records) : undefined
}

/** The first of them that fits. */
export async function findTask(
  projectId: string,
  fits: (task: TodoTask) => boolean,
): Promise<TodoTask | null | undefined> {
  const tasks = await requestOpenTasks(projectId)
  return tasks && (tasks.find(fits) ?? null)
}

/** The desk's paths call the id of a record `businessId`. */
export function requestTaskRecord<R>(path: string, businessId: string): Promise<R | null> {
  return request<R | null>(path, path.startsWith('blade-desk/process/') ? { businessId } : { id: businessId })
}

export const goBack: AfterSend = (leave) => leave(500)

/** Opens the tasks of the project, where the next step of the same work often waits. */
export const openTaskList: AfterSend = (leave) =>
  leave(500, () => openTasksOf(getStorage('PROJECT_ID_TEMP'), returnTo))

export const closePage: TaskAction<unknown> = { text: '关闭', deed: 'keep' }

/** The last check of a step that names who goes on: without that person nobody would ever see the task again. */
export function nextPerson<R>(person: (record: R) => unknown): Check<R> {
  return check((record) => !isChosen(person(record)), '缺少下一步处理人，无法提交')
}

/**
 * The last question of a review that may be sent without verdicts: people also tap its button to hear what is missing,
 * and a step that has ended is not taken back.
 */
export const askIfUnjudged = (verdicts: unknown[]): Promise<boolean> | true =>
  !isUnjudged(verdicts) || askUser('全部未判定，确定提交吗？')
