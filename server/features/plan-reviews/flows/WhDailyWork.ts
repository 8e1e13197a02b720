/*
 * Defines the review of a cancelled maintenance plan, with the same shared steps as on the
 * construction line but its own detail path.
 */
import { people } from '../../../blocks/persons/people'
import { cancellation, storm, waitingPlan } from '../plan-reviews'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'WhDailyWork',
  name: '取消作业计划(维护)',
  category: 'flow_34',
  categoryName: '维护取消作业',
  ...cancellation,
  detail: 'orvex/wh/dailywork/detail',
  seeds: [waitingPlan(3, { ...storm, auditCauseUser: people.areaManager.id }), waitingPlan(13, storm)],
})
