import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'SpecialReport',
  name: '现场作业人员-特种人员检查',
  category: 'flow_10',
  categoryName: '现场作业人员-特种人员检查--云汀恒筑通信工程有限公司',
  steps: {
    check: { name: '现场监理检查', status: 1, who: 'superScene', next: { fail: 'escalated' } },
    escalated: { name: '安全质量专员处理', status: 3, who: 'safeUser' },
  },
  detail: 'blade-desk/process/specialreport/detail',
  seeds: [
    { by: people.chiefSupervisor, project: 5, record: { superScene: people.supervisor.id } },
    {
      by: people.chiefSupervisor,
      project: 15,
      step: 'escalated',
      record: { superScene: people.supervisor.id, safeUser: people.safetySpecialist.id },
    },
  ],
})
