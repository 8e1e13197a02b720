/*
 * Audits a reviewed wh sign-in in a single city step, with no province step after it.
 */
import { flow } from '../../../machinery/workflow'
import { cityAudit } from '../review'

export default flow({
  key: 'WhDailyWorkAudit',
  name: '作业完工审核(维护)',
  category: 'flow_40',
  categoryName: '维护完工审核',
  detail: 'wh/scene/signin/detail',
  steps: { city: cityAudit },
  seeds: [],
})
