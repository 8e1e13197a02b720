import { given, longText, photos, type Field } from '@/blocks/forms/fields'
import { provideSite } from '@/blocks/forms/site'
import type { Meeting } from '@/blocks/meetings/context'
import { usePosition } from '@/blocks/position'
import {
  requestOpenTasks,
  requestTaskRecord,
  useTask,
  type TaskAction,
  type TaskOptions,
} from '@/blocks/workflow/task'
import { needed, passes } from '@/common/checks'
import { askReload } from '@/common/reload'
import { same } from '@/common/util'
import { navigateBack, pageStack } from '@/platform/pages'
import { checkAllUser } from './presence'

/** The outcome of a check that is held as a meeting. */
export interface VideoReport {
  projectId: string
  /** The project's. */
  name: string
  checkType: number | string
  checkTypeStr: string
  processInstanceId: string
  processDefinitionId: string
  /** Photos can be added while it is 1. */
  status: number | string
  path?: string
  reformRemark?: string
  comment?: string
}

export const fields: Field<VideoReport>[] = [
  given('项目名称', 'name'),
  given('检查类型', 'checkTypeStr'),
  longText('整改说明:', 'reformRemark', { hint: '请输入整改说明', lines: 3 }),
  photos('上传图片:', 'path', { media: ({ status }) => ({ addable: same(status, 1) }) }),
]

const detailPath = 'blade-desk/process/videoreport/detail'

/**
 * The user's task that a room is about. Checks of other kinds are tasks of the same process, which only their records
 * tell apart; of several that fit, it is the one that was opened last.
 */
export async function findReview({ projectId, checkType }: Meeting, openedLast: string) {
  const tasks = await requestOpenTasks(projectId)
  if (!tasks) return undefined
  const reports = tasks.filter(({ processDefinitionKey }) => processDefinitionKey === 'VideoReport')
  const kinds = await Promise.all(
    reports.map(
      async ({ businessId }) => (await requestTaskRecord<VideoReport>(detailPath, businessId))?.checkType,
    ),
  )
  const reviews = reports.filter((_, place) => same(kinds[place], checkType))
  return reviews.find(({ taskId }) => taskId === openedLast) ?? reviews[0] ?? null
}

/** Goes back to where the task was opened. Its page may stand below the room, and has nothing left to do. */
function leaveTask() {
  const [below] = pageStack.value.slice(-2)
  navigateBack(below.route === 'pages/task/videoreport1_handle' ? 2 : 1)
}

/** The decision on a review, which is the same on its page and over the video. */
export function useReview(find?: TaskOptions<VideoReport>['find']) {
  const task = useTask<VideoReport>(detailPath, { find, form: 'joint review' })

  usePosition()
  provideSite(() => ({ project: { id: task.record?.projectId ?? '', name: task.record?.name ?? '' } }))

  const decision = (text: string, flag?: 'ok'): TaskAction<VideoReport> => ({
    text,
    deed: flag ? 'send' : 'refuse',
    before: async (report) =>
      (await checkAllUser(report)) && (!!flag || passes(report, [needed('reformRemark', '请填写整改说明')])),
    send: ({ comment, checkType, path, reformRemark }) => ({
      flag,
      comment,
      variables: { path: path ?? '', checkType, reformRemark: reformRemark ?? '' },
    }),
    after(leave) {
      askReload()
      leave(500, leaveTask)
    },
  })

  return { task, decisions: [decision('同意', 'ok'), decision('不同意')] }
}
