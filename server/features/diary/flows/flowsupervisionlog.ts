import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'flowsupervisionlog',
  name: '监理日记',
  category: 'flow_14',
  categoryName: '监理日记',
  steps: {
    write: { name: '现场监理填写日记', who: 'superScene' },
  },
  detail: 'scene/supervisionlog/detail',
  seeds: [{ by: people.chiefSupervisor, project: 0, record: { superScene: people.supervisor.id } }],
})
