import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'VideoReport2',
  name: '远程检查整改',
  category: 'flow_16',
  categoryName: '远程检查整改',
  steps: {
    reply: { name: '施工单位整改回复', status: 1, who: 'builder' },
  },
  detail: 'blade-desk/process/videoreport2/detail',
  seeds: [{ by: people.areaManager, project: 10, record: { builder: people.constructionManager.id } }],
})
