import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'WhDailyWorkAudit',
  name: '作业完工审核(维护)',
  category: 'flow_40',
  categoryName: '维护完工审核',
  steps: {
    city: { name: '地市安全主管审核', who: 'cityAuditUser' },
  },
  detail: 'wh/scene/signin/detail',
  seeds: [
    {
      by: people.constructionManager,
      project: 3,
      record: { status: '5', cityAuditUser: people.safetySpecialist.id },
    },
  ],
})
