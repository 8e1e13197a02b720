import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'Person',
  name: '人员分配',
  category: 'flow_5',
  categoryName: '人员分配',
  steps: {
    assign: { name: '分配现场人员', who: 'chief' },
  },
  detail: 'blade-desk/process/person/detail',
  seeds: [
    { by: people.projectManager, project: 21, record: { personType: '2', chief: people.surveyor.id } },
    {
      by: people.projectManager,
      project: 23,
      record: { personType: '3', buidType: '1', chief: people.designer.id },
    },
    { by: people.projectManager, project: 0, record: { personType: '4', chief: people.chiefSupervisor.id } },
  ],
})
