import { reactive } from 'vue'
import { firstProblem, sendOnce, showProblem, type Check } from '@/common/checks'
import { useDraft } from '@/common/draft'
import { latest, request, requestParam, showToast } from '@/common/helper'
import { navigateTo, onShow, useLeave } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import './context'

/**
 * Every page that decides a task stands on `useTask` and `TaskPage`; what is its own are its rows, its checks and what
 * it sends:
 *
 *     <script setup lang="ts">
 *     const task = useTask<Plan>('orvex/js/dailywork/detail')
 *
 *     const opinion: Check<Plan> = [(plan) => !plan.auditCause, '请填写审核意见']
 *     const approve: TaskAction<Plan> = {
 *       text: '同意',
 *       checks: [opinion],
 *       send: ({ auditCause }) => ({ flag: 'ok', comment: auditCause, variables: { auditCause } }),
 *     }
 *     const reject: TaskAction<Plan> = {
 *       text: '不同意',
 *       checks: [opinion, nextPerson((plan) => plan.createUser)],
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
 *         <RecordRows :record="record" :rows="rows" />
 *         <OpinionField v-model="record.auditCause" label="审核意见" placeholder="处理意见" />
 *       </TaskPage>
 *     </template>
 *
 * The page of a finished task is the same with `:actions="() => [closePage]"` and without `transfer`.
 */

/** What ends a step. Only the keys that are given here travel: the way back of most steps is one without a flag. */
export interface Completion {
  flag?: 'ok' | 'fail' | 'unOk'
  comment?: string
  variables?: Record<string, unknown>
  processEntityId?: string
  checkType?: string
}

/** What follows a step that was sent; by default the page goes back once its toast has been read. */
export type AfterSend = (leave: ReturnType<typeof useLeave>) => unknown

/** A button of the page. Without `send` and `run` it leaves the page. */
export interface TaskAction<R> {
  text: string
  /** The first that fails tells its text, and nothing is sent. */
  checks?: Check<R>[]
  /** A last question or notice after the checks; nothing is sent when it answers false. */
  before?: (record: R) => unknown
  /** Ends the step with this. */
  send?: (record: R) => Completion
  after?: AfterSend
  /** Does something else than to end the step, such as to save it for later. */
  run?: (record: R) => unknown
}

export interface Task<R> {
  readonly taskId: string
  readonly taskName: string
  processInstanceId: string
  /** The id of the record that the task is about. */
  businessId: string
  /** Missing until it has arrived; what the user enters is written into it. */
  record: R | undefined
  readonly failed: boolean
  /** Loads the record again, or for the first time on a page that learns its `businessId` late; what was entered stays. */
  load: () => Promise<void>
  act: (action: TaskAction<R>) => Promise<void>
  transfer: (userId: string) => Promise<void>
}

/** What was entered, and for which task: pages that no inbox opened find the id of an earlier task in storage. */
interface Draft<R> {
  taskId: string
  businessId: string
  entered: Partial<R>
}

/**
 * The task that was opened last, with its record. `detail` is the path of the record, `busy` what a second tap is told
 * after the step has been sent.
 */
export function useTask<R extends object>(detail: string, busy = '任务已提交，请勿重复提交'): Task<R> {
  const leave = useLeave()
  const once = sendOnce(busy)
  const newest = latest()

  const task = reactive({
    taskId: getStorage('taskId'),
    taskName: getStorage('taskName'),
    processInstanceId: getStorage('processInstanceId'),
    businessId: getStorage('businessId'),
    record: undefined,
    failed: false,
    load,
    act,
    transfer: transferTask,
  }) as Task<R> & { failed: boolean }

  /** The record as it came. */
  let arrived: Partial<R> = {}
  /** What was entered before the phone ended the app, until the record is there to take it. */
  let left: Draft<R> | undefined = useDraft(() => left ?? draft())

  onShow(() => (task.record ? undefined : load()))

  function draft(): Draft<R> {
    return { taskId: task.taskId, businessId: task.businessId, entered: changedFields(task.record, arrived) }
  }

  async function load() {
    task.failed = false
    const record = await newest(fetchRecord<R>(detail, task.businessId))
    if (record) {
      const { entered } = left?.taskId === task.taskId && left.businessId === task.businessId ? left : draft()
      left = undefined
      arrived = structuredClone(record)
      task.record = { ...record, ...entered }
    }
    task.failed = !task.record
  }

  async function act({ checks = [], before, send, after, run = () => leave() }: TaskAction<R>) {
    const { record } = task
    if (!record) return
    const problem = firstProblem(record, checks)
    if (problem) return showProblem(problem)
    if ((await before?.(record)) === false) return
    await (send ? once(() => completeTask(send(record), after)) : run(record))
  }

  async function completeTask(completion: Completion, after = goBack) {
    const { taskId, processInstanceId } = task
    await request('blade-flow/work/complete-task', { taskId, processInstanceId, ...completion }, 'POST', true)
    showToast('操作成功')
    void after(leave)
  }

  async function transferTask(userId: string) {
    await once(async () => {
      const { taskId, processInstanceId } = task
      await requestParam('blade-flow/work/transfer-task', { userId, taskId, processInstanceId }, 'POST', true)
      showToast('转派成功')
      goBack(leave)
    })
  }

  return task
}

/** Null when the record didn't come; the user has been told why. */
async function fetchRecord<R>(detail: string, businessId: string): Promise<R | null> {
  if (!businessId) return null
  const query = detail.startsWith('blade-desk/process/') ? { businessId } : { id: businessId }
  return request<R | null>(detail, query).catch(() => null)
}

function changedFields<R extends object>(record: R | undefined, before: Partial<R>): Partial<R> {
  const changed = Object.entries(record ?? {}).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name as keyof R]),
  )
  return Object.fromEntries(changed) as Partial<R>
}

export const goBack: AfterSend = (leave) => leave(500)

/** Opens the tasks of the project, where the next step of the same work often waits. */
export const openTaskList: AfterSend = (leave) => leave(500, () => navigateTo('pages/task/projecttasklist'))

export const closePage: TaskAction<unknown> = { text: '关闭' }

/** The last check of a step that names who goes on: without that person nobody would ever see the task again. */
export function nextPerson<R>(person: (record: R) => unknown): Check<R> {
  return [(record) => !person(record), '缺少下一步处理人，无法提交']
}
