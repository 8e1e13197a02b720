import { date, given, longText, text, type Field } from '@/blocks/forms/fields'
import { nextPerson, type TaskAction } from '@/blocks/workflow/task'
import { check, needed } from '@/common/checks'
import { dateUtils } from '@/common/dates'
import { getTaskUser, isValidateMobile, same } from '@/common/util'
import { now } from '@/platform/clock'

/** Announces a side-station and fixes its day. */
export interface PlanNotice {
  /** 1 while the way to the site and the crew's phone are asked for, 2 while the day may be moved. */
  status: number | string
  workContent?: string
  projectId: string
  project?: {
    name?: string
    projectCode?: string
    superSceneName?: string
    longitude?: string
    latitude?: string
  } | null
  route?: string
  supervisionTel?: string
  palnTime: string
  /** The user who goes on. */
  supervision?: string
  /** The app's own: the day as it came, against which a move is measured, and the first that can be picked. */
  oldPlanTime: string
  defaultDate: string
}

export const noticePath = 'blade-desk/process/standapply/detail'

/** A notice without a day proposes the one that is so many hours ahead. */
export const proposeDay = (hours: number) => (notice: PlanNotice) => {
  notice.defaultDate = dateUtils.parseStringByDay(now().getTime() + hours * 3_600_000)
  notice.palnTime ||= notice.defaultDate
  notice.oldPlanTime = notice.palnTime
}

const asksForWay = ({ status }: PlanNotice) => same(status, 1)

/** An overdue notice can keep its day, though that lies before the first that can be picked. */
const loadedDay = ({ oldPlanTime }: PlanNotice) => oldPlanTime.slice(0, 10)

function isMovedTooFar({ status, oldPlanTime, palnTime }: PlanNotice): boolean {
  const days = dateUtils.getDiffDays(oldPlanTime.slice(0, 10), palnTime.slice(0, 10))
  return same(status, 2) && (days < 0 || days > 5)
}

export const noticeFields: Field<PlanNotice>[] = [
  given('工作内容', 'workContent'),
  given('项目名称', ({ project }) => project?.name),
  given('项目编码', ({ project }) => project?.projectCode),
  given('现场监理', ({ project }) => project?.superSceneName),
  given('经度', ({ project }) => project?.longitude),
  given('纬度', ({ project }) => project?.latitude),
  longText('到站详细路线:', 'route', { hint: '请输入到站详细路线', editable: asksForWay }),
  text('施工班组长电话', 'supervisionTel', {
    hint: '请输入施工班组长电话',
    keyboard: 'numeric',
    editable: asksForWay,
  }),
  date('计划旁站时间', 'palnTime', {
    from: (notice) => [notice.defaultDate, loadedDay(notice)].sort()[0],
    refuse: (notice, day) =>
      day < notice.defaultDate &&
      day !== loadedDay(notice) &&
      `只能选择原计划日期${loadedDay(notice)}，或${notice.defaultDate}及之后的日期`,
  }),
]

export const confirmNotice: TaskAction<PlanNotice> = {
  text: '处理',
  deed: 'send',
  checks: [
    needed('route', '请填写到站详细路线', asksForWay),
    needed('supervisionTel', '请填写施工现场联系电话', asksForWay),
    check(
      (notice) => asksForWay(notice) && !isValidateMobile(notice.supervisionTel ?? ''),
      '施工现场联系电话不正确！',
      { at: 'supervisionTel' },
    ),
    needed('palnTime', '请选择计划旁站时间'),
    check(isMovedTooFar, '请选择计划旁站时间调整不能小于原时间或者大于原时间5天，请重新选择计划旁站时间', {
      at: 'palnTime',
    }),
    nextPerson(({ supervision }) => supervision),
  ],
  send(notice) {
    const { projectId, supervision, route, supervisionTel, palnTime } = notice
    const way = asksForWay(notice) && { route, supervisionTel }
    return { flag: 'ok', variables: { projectId, supervision: getTaskUser(supervision), ...way, palnTime } }
  },
}
