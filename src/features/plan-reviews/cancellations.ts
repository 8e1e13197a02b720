import { given } from '@/blocks/forms/fields'
import { cardSets } from '@/blocks/persons/card-sets'
import { isAt } from '@/common/util'
import { construction } from '@/features/plans/lines/construction'
import { isNoRepair } from '@/features/plans/conditions'
import { crewRows, flagRows, hourRows, planRows, renovationRows, typeRows } from '@/features/plans/rows'
import { passOn, type Decision, type PlanReview, type Reading, type ReviewedPlan } from './review'
import { changedRiskRows, row, siteRows } from './rows'

/** Plans that their author wants to cancel. */

const decision: Decision = {
  agree: '同意',
  disagree: '不同意',
  steps: [{ status: 4, opinion: ['auditCause', '请填写审核意见'] }],
}

/** Whoever takes note of the decision sends its opinion on. */
const reading: Reading = {
  at: [2],
  send: passOn('auditCause'),
}

const isReviewed = isAt(4, 2)

const opinions = (hasReviewer: (plan: ReviewedPlan) => unknown) => [
  row('原因类型:', 'causeTypeName'),
  { ...row('原因说明:', 'causeReason'), below: true },
  row('审核意见', 'auditCause', isReviewed, '处理意见'),
  given<ReviewedPlan>('审核意见', () => '', { when: (plan) => !isReviewed(plan) }),
  row('审核人', 'auditCauseUserName', (plan) => plan.auditCause && hasReviewer(plan)),
  row('处理时间', 'auditCauseTime', (plan) => plan.auditCauseTime),
]

export const constructionCancellation: PlanReview = {
  title: '(建设)取消作业计划',
  backTo: 'pages/task/projecttasklist',
  detail: 'orvex/js/dailywork/detail',
  rows: construction.detail.rows,
  cards: cardSets.read,
  opinions: opinions((plan) => plan.auditCauseTime),
  decision,
  reading,
}

export const maintenanceCancellation: PlanReview = {
  title: '维护取消作业计划',
  detail: 'orvex/wh/dailywork/detail',
  rows: [
    ...siteRows,
    ...typeRows,
    ...hourRows,
    planRows.firePeriod,
    ...renovationRows,
    ...crewRows,
    ...changedRiskRows,
    ...flagRows,
    planRows.isAgain,
  ],
  cards: cardSets.policy,
  opinions: opinions((plan) => plan.auditCauseUserName),
  decision,
  reading,
}

export const baseCancellation: PlanReview = {
  title: '每日作业填报',
  backTo: 'pages/task/projecttasklist',
  detail: 'orvex/dailywork/detail',
  rows: [
    { ...siteRows[0], label: '项目' },
    ...siteRows.slice(1),
    ...typeRows,
    ...hourRows,
    planRows.firePeriod,
    ...renovationRows,
    { ...planRows.workType, when: isNoRepair },
    ...crewRows,
    ...changedRiskRows,
    ...flagRows,
  ],
  cards: cardSets.read,
  opinions: opinions((plan) => plan.auditCauseUserName),
  decision,
  reading,
}
