/*
 * Defines the review of a new maintenance plan with statuses 14 to 17; one seed waits at the
 * manager.
 */
import { approval, supervised, waitingPlan } from '../plan-reviews'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'WhDailyWorkPlan',
  name: '每日作业计划审核(维护)',
  category: 'flow_32',
  categoryName: '维护作业计划',
  ...approval(14),
  detail: 'orvex/wh/dailywork/detail',
  seeds: [waitingPlan(3, {}), waitingPlan(8, supervised, 'manager')],
})
