/*
 * Defines the review of a cancelled construction plan with the shared `cancellation` steps; one of
 * two seeds names the area manager as reviewer.
 */
import { people } from '../../../blocks/persons/people'
import { cancellation, storm, waitingPlan } from '../plan-reviews'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'DailyWork',
  name: '取消作业计划(建设)',
  category: 'flow_33',
  categoryName: '建设取消作业',
  ...cancellation,
  detail: 'orvex/js/dailywork/detail',
  seeds: [waitingPlan(1, { ...storm, auditCauseUser: people.areaManager.id }), waitingPlan(5, storm)],
})
