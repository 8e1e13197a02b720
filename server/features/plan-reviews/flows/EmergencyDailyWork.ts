/*
 * Defines the one-step review of urgent construction work. Only `ok` leads to `approved`, where
 * `endEmergency` lets the work begin and sets status '11'; the empty key sends the plan to
 * `returned`.
 */
import { people } from '../../../blocks/persons/people'
import { emergencyOutcome, endEmergency, waitingPlan } from '../plan-reviews'
import { urgent } from '../../plans/plans'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'EmergencyDailyWork',
  name: '紧急作业审核(建设)',
  category: 'flow_35',
  categoryName: '建设紧急作业',
  steps: {
    review: {
      name: '紧急作业审核',
      status: 8,
      who: 'auditCauseUser',
      signed: { time: 'auditCauseTwoTime' },
      next: { ok: 'approved', '': 'returned' },
    },
    ...emergencyOutcome,
  },
  end: endEmergency,
  detail: 'orvex/js/dailywork/detail',
  seeds: [waitingPlan(6, { ...urgent, auditCauseUser: people.areaManager.id })],
})
