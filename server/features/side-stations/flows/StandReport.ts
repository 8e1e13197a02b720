import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'StandReport',
  name: '监理旁站--基础旁站',
  category: 'flow_20',
  categoryName: '基础旁站',
  steps: {
    record: { name: '现场监理填写旁站记录', status: 1, who: 'superScene', next: { ok: 'review' } },
    review: { name: '总监收阅', status: 2, who: 'superChief' },
  },
  detail: 'blade-desk/process/standreport/detail',
  seeds: [
    { by: people.chiefSupervisor, project: 0, record: { superScene: people.supervisor.id } },
    { by: people.supervisor, project: 10, step: 'review', record: { superChief: people.chiefSupervisor.id } },
  ],
})
