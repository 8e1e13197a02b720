import { getTaskUser, isChosen } from '@/common/util'
import { cardSets } from '@/blocks/persons/card-sets'
import { loadPersons } from '@/blocks/persons/persons'
import {
  crewRows,
  fireRows,
  flagRows,
  hourRows,
  planRows,
  renovationRows,
  typeRows,
} from '@/features/plans/rows'
import { nextPerson } from '@/blocks/workflow/task'
import { passOn, type PlanReview, type ReviewedPlan } from './review'
import { codedSiteRows, itemRows, maintenanceRows, row, siteRows } from './rows'

/** Work that can't wait for the review of a plan. */

const workRows = [
  ...hourRows,
  ...typeRows,
  planRows.firePeriod,
  ...fireRows,
  ...renovationRows,
  ...itemRows,
  ...crewRows,
]

export const constructionEmergency: PlanReview = {
  title: '每日紧急作业',
  backTo: 'pages/task/projecttasklist',
  detail: 'orvex/js/dailywork/detail',
  rows: [...codedSiteRows, ...workRows, ...flagRows],
  cards: cardSets.read,
  opinions: [
    row('审核意见', 'auditCauseTwo', undefined, '处理意见'),
    row('审核人', 'auditCauseUserName', (plan) => plan.auditCauseUserName && plan.auditCause),
    row('处理时间', 'auditCauseTwoTime', (plan) => plan.auditCauseTwoTime),
  ],
  decision: {
    agree: '同意',
    disagree: '不同意',
    steps: [{ status: 8, opinion: ['auditCauseTwo', '请填写审核意见'] }],
  },
  reading: { send: passOn('auditCauseTwo') },
}

export const baseEmergency: PlanReview = {
  ...constructionEmergency,
  detail: 'orvex/dailywork/detail',
  rows: [
    ...siteRows,
    ...workRows,
    planRows.repairRisk,
    planRows.repairKind,
    planRows.repairLevel,
    planRows.repairContent,
    ...flagRows,
  ],
}

const isWithProvince = (plan: ReviewedPlan) => Number(plan.status) >= 9
const provinceDecided = (plan: ReviewedPlan) => isWithProvince(plan) && plan.proLeaderUserTime

/** The city's leader decides, then the quality centre of the province. */
export const maintenanceEmergency: PlanReview = {
  title: '维护紧急作业',
  detail: 'orvex/wh/dailywork/detail',
  rows: maintenanceRows,
  cards: cardSets.shortRole,
  opinions: [
    row('审核意见', 'cityLeaderUserAudit', undefined, '地市分管领导审核意见'),
    row('地市分管领导审核人', 'cityLeaderUserName', (plan) => plan.cityLeaderUserTime),
    row('地市分管领导审核时间', 'cityLeaderUserTime', (plan) => plan.cityLeaderUserTime),
    row('省质检中心审核意见', 'proLeaderUserAudit', isWithProvince),
    row('省质检中心审核人', 'proLeaderUserName', provinceDecided),
    row('省质检中心审核时间', 'proLeaderUserTime', provinceDecided),
  ],
  decision: {
    agree: '通过',
    disagree: '不通过',
    steps: [
      {
        status: 8,
        opinion: ['cityLeaderUserAudit', '请填写审核意见'],
        next: nextPerson(({ proLeaderUser }) => proLeaderUser),
        agreed: ({ cityLeaderUserAudit, proLeaderUser = '' }) => ({
          comment: cityLeaderUserAudit,
          proQuailtyCenter: getTaskUser(proLeaderUser),
        }),
      },
      {
        status: 9,
        opinion: ['proLeaderUserAudit', '请填写省审核意见'],
        agreed: ({ proLeaderUserAudit }) => ({ comment: proLeaderUserAudit }),
      },
    ],
  },
  reading: { at: [12, 13], send: () => ({ flag: 'ok', comment: '通过', variables: {} }) },
  async complete({ proLeaderUser, proLeaderUserName }) {
    if (proLeaderUserName || !proLeaderUser || !isChosen(proLeaderUser)) return {}
    const [reviewer] = await loadPersons('manager', proLeaderUser)
    return { proLeaderUserName: reviewer?.name }
  },
}
