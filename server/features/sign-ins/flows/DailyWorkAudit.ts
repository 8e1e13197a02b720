/*
 * Audits a reviewed js sign-in in two steps: an ok at the city step leads on to the province step.
 */
import { flow } from '../../../machinery/workflow'
import { cityAudit, provinceAudit } from '../review'

export default flow({
  key: 'DailyWorkAudit',
  name: '作业完工审核(建设)',
  category: 'flow_39',
  categoryName: '建设完工审核',
  detail: 'js/scene/signin/detail',
  steps: { city: { ...cityAudit, next: { ok: 'province' } }, province: provinceAudit },
  seeds: [],
})
