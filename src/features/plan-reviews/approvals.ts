import { getTaskUser, isAt } from '@/common/util'
import { byName, pick, type Field } from '@/blocks/forms/fields'
import { needed } from '@/common/checks'
import { cardSets } from '@/blocks/persons/card-sets'
import { construction } from '@/features/plans/lines/construction'
import type { PlanReview, Question, ReviewedPlan, ReviewStep } from './review'
import { maintenanceRows, maintenanceRowsWithPouring, row } from './rows'

/** New plans: the supervisor of the site looks first and names the area manager, who decides. */

type Condition = (plan: ReviewedPlan) => unknown

const isFrom =
  (status: number): Condition =>
  (plan) =>
    Number(plan.status) >= status
const supervisorDecided: Condition = (plan) => plan.auditCauseThreeTime

const supervisorStep = {
  opinion: ['auditCauseThree', '请填写审核意见'],
  next: needed<ReviewedPlan>('areaManagerUser', '请选择下一步澜岫区域经理审核人'),
  agreed: ({ areaManagerUser = '' }) => ({
    areaManager: getTaskUser(areaManagerUser),
    areaManagerUser,
    areaManagerAudit: '',
    constructUser: '',
  }),
} satisfies Omit<ReviewStep, 'status'>

const managerStep = {
  opinion: ['areaManagerAudit', '请填写审核意见'],
  agreed: () => ({ auditCauseThree: '', areaManager: '', constructUser: '' }),
} satisfies Omit<ReviewStep, 'status'>

const managerChoice = (status: number) =>
  pick<ReviewedPlan>('澜岫区域经理审核人', 'areaManagerUser', ({ qypersonList }) => byName(qypersonList), {
    when: isAt(status),
    hint: '请选择澜岫区域经理',
    required: true,
  })

const managerLines = (when: Condition) => [
  row('澜岫区域经理审核意见', 'areaManagerAudit', when),
  row('澜岫区域经理审核人', 'areaManagerUserName', (plan) => when(plan) && plan.areaManagerAuditTime),
  row('澜岫区域经理审核时间', 'areaManagerAuditTime', (plan) => when(plan) && plan.areaManagerAuditTime),
]

/** A finished review asks nobody any more, and shows the area manager's lines when there was one. */
const finished = (supervisorLines: Field<ReviewedPlan>[]) => [
  ...supervisorLines,
  ...managerLines((plan) => plan.areaManagerAudit || plan.areaManagerAuditTime),
]

/** What a supervisor of construction tells of the work before the opinion. */
const quantities: Question[] = [
  ['designWorkload', '请填写分项设计工作量'],
  ['quantityDone', '请填写当前已完工分项工作量'],
  ['requiredDays', '请填写剩余还需作业天数（不含当日）'],
]

const constructionRecord = {
  title: '建设作业计划审核',
  detail: 'orvex/js/dailywork/detail',
  rows: construction.detail.rows,
  cards: cardSets.read,
}

export const constructionApproval: PlanReview = {
  ...constructionRecord,
  backTo: 'pages/task/projecttasklist',
  opinions: [
    managerChoice(13),
    row('分项设计工作量', 'designWorkload'),
    row('当前已完工分项工作量', 'quantityDone'),
    row('剩余还需作业天数（不含当日）', 'requiredDays'),
    row('审核意见', 'auditCauseThree', undefined, '处理意见'),
    row('审核人', 'auditCauseUserName', supervisorDecided),
    row('处理时间', 'auditCauseThreeTime', supervisorDecided),
    ...managerLines(isFrom(14)),
  ],
  decision: {
    agree: '同意',
    disagree: '不同意',
    steps: [
      { ...supervisorStep, status: 13, first: quantities },
      { ...managerStep, status: 14, others: quantities },
    ],
  },
  reading: { at: [15, 16], send: () => ({ flag: 'ok', comment: '同意', variables: {} }) },
}

export const finishedConstructionApproval: PlanReview = {
  ...constructionRecord,
  opinions: finished([
    row('现场监理审核意见', 'auditCauseThree'),
    row('现场监理审核人', 'auditCauseUserName', supervisorDecided),
    row('现场监理处理时间', 'auditCauseThreeTime', supervisorDecided),
  ]),
}

const maintenanceRecord = {
  title: '维护作业计划审核',
  detail: 'orvex/wh/dailywork/detail',
  cards: cardSets.shortRole,
}

const maintenanceSupervisorLines = [
  row('现场监理审核意见', 'auditCauseThree'),
  row('现场监理审核人', 'auditCauseUserName', supervisorDecided),
  row('现场监理审核时间', 'auditCauseThreeTime', supervisorDecided),
]

export const maintenanceApproval: PlanReview = {
  ...maintenanceRecord,
  rows: maintenanceRowsWithPouring,
  opinions: [managerChoice(14), ...maintenanceSupervisorLines, ...managerLines(isFrom(15))],
  decision: {
    agree: '通过',
    disagree: '不通过',
    steps: [
      { ...supervisorStep, status: 14 },
      { ...managerStep, status: 15 },
    ],
  },
  reading: { at: [16, 17], send: () => ({ flag: 'ok', comment: '通过', variables: {} }) },
}

export const finishedMaintenanceApproval: PlanReview = {
  ...maintenanceRecord,
  rows: maintenanceRows,
  opinions: finished(maintenanceSupervisorLines),
}
