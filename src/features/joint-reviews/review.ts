import { given, longText, photos, type Field } from '@/blocks/forms/fields'
import { provideSite } from '@/blocks/forms/site'
import type { Meeting } from '@/blocks/meetings/context'
import { usePosition } from '@/blocks/position'
import {
  goBack,
  requestOpenTasks,
  requestTaskRecord,
  useTask,
  type TaskAction,
  type TaskOptions,
} from '@/blocks/workflow/task'
import { needed, passes } from '@/common/checks'
import { askReload } from '@/common/reload'
import { same } from '@/common/util'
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

/** The tasks that were decided on this phone: the page below a room has nothing left to do with them. */
export const decided = new Set<string>()

const detailPath = 'blade-desk/process/videoreport/detail'

/**
 * The user's task that a room is about. Checks of other kinds are tasks of the same process, which only their records
 * tell apart; of several that fit, it is the one that was opened last.
 */
export async function findReview({ projectId, checkType }: Meeting, openedLast: string) {
  const tasks = await requestOpenTasks(projectId)
  const reports = tasks.filter(({ processDefinitionKey }) => processDefinitionKey === 'VideoReport')
  const kinds = await Promise.all(
    reports.map(
      async ({ businessId }) => (await requestTaskRecord<VideoReport>(detailPath, businessId))?.checkType,
    ),
  )
  const reviews = reports.filter((_, place) => same(kinds[place], checkType))
  return reviews.find(({ taskId }) => taskId === openedLast) ?? reviews[0]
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
      decided.add(task.taskId)
      askReload()
      goBack(leave)
    },
  })

  return { task, decisions: [decision('同意', 'ok'), decision('不同意')] }
}
