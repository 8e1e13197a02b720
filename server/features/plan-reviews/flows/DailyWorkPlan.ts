/*
 * Defines the review of a new construction plan with statuses 13 to 16; two seeds already wait at
 * the manager.
 */
import { approval, supervised, waitingPlan } from '../plan-reviews'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'DailyWorkPlan',
  name: '每日作业计划审核(建设)',
  category: 'flow_31',
  categoryName: '建设作业计划',
  ...approval(13),
  detail: 'orvex/js/dailywork/detail',
  seeds: [waitingPlan(0, {}), waitingPlan(1, supervised, 'manager'), waitingPlan(6, supervised, 'manager')],
})
