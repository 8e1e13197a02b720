import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'SupervisorReport',
  name: '监理旁站--塔身旁站',
  category: 'flow_20',
  categoryName: '监理旁站',
  steps: {
    record: { name: '现场监理填写旁站记录', status: 1, who: 'superScene' },
  },
  detail: 'blade-desk/process/supervisorreport/detail',
  seeds: [
    {
      by: people.chiefSupervisor,
      project: 10,
      record: { standType: '3', standTypeStr: '塔身旁站', superScene: people.supervisor.id },
    },
    {
      by: people.chiefSupervisor,
      project: 5,
      name: '监理旁站--验收旁站',
      record: { standType: '4', standTypeStr: '验收旁站', superScene: people.supervisor.id },
    },
  ],
})
