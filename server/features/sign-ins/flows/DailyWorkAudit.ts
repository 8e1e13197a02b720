import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'DailyWorkAudit',
  name: '作业完工审核(建设)',
  category: 'flow_39',
  categoryName: '建设完工审核',
  steps: {
    city: { name: '地市安全主管审核', who: 'cityAuditUser', next: { ok: 'province' } },
    province: { name: '省质检中心人员审核', who: 'proAuditUser' },
  },
  detail: 'js/scene/signin/detail',
  seeds: [
    {
      by: people.constructionManager,
      project: 0,
      record: {
        status: '5',
        cityAuditUser: people.safetySpecialist.id,
        proAuditUser: people.provinceReviewer.id,
      },
    },
    {
      by: people.constructionManager,
      project: 10,
      step: 'province',
      record: { status: '5', proAuditUser: people.provinceReviewer.id },
    },
  ],
})
