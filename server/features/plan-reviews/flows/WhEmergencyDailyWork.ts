/*
 * Defines the review of urgent maintenance work, which needs two approvals in a row: the city
 * leader's, then the province's. A refusal at either step leads to `returned`, and work begins
 * only when the process ends at `approved`.
 */
import { people } from '../../../blocks/persons/people'
import { emergencyOutcome, endEmergency, waitingPlan } from '../plan-reviews'
import { urgent } from '../../plans/plans'
import { flow } from '../../../machinery/workflow'

/**
 * Seeds use both people: one plan starts at the city step, the other at `province` with the city's
 * opinion, name and time already filled in.
 */
const { areaManager: leader, provinceReviewer } = people

export default flow({
  key: 'WhEmergencyDailyWork',
  name: '紧急作业审核(维护)',
  category: 'flow_36',
  categoryName: '维护紧急作业',
  steps: {
    city: {
      name: '地市分管领导审核',
      status: 8,
      who: 'cityLeaderUser',
      signed: { time: 'cityLeaderUserTime', name: 'cityLeaderUserName' },
      next: { ok: 'province', '': 'returned' },
    },
    province: {
      name: '省质检中心审核',
      status: 9,
      who: 'proQuailtyCenter',
      signed: { time: 'proLeaderUserTime' },
      next: { ok: 'approved', '': 'returned' },
    },
    ...emergencyOutcome,
  },
  end: endEmergency,
  detail: 'orvex/wh/dailywork/detail',
  seeds: [
    waitingPlan(8, { ...urgent, cityLeaderUser: leader.id, proLeaderUser: provinceReviewer.id }),
    waitingPlan(
      18,
      {
        ...urgent,
        cityLeaderUserAudit: '抢修基站供电，同意紧急作业。',
        cityLeaderUserName: leader.name,
        cityLeaderUserTime: '2026-04-28 07:40:11',
        proLeaderUser: provinceReviewer.id,
        proQuailtyCenter: provinceReviewer.id,
      },
      'province',
    ),
  ],
})
