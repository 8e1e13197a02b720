import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'
import { briefing } from '../briefing'

export default flow({
  key: 'DesignReport',
  name: '设计图纸传阅',
  category: 'flow_6',
  categoryName: '设计图纸传阅',
  steps: {
    circulate: { name: '设计负责人上传图纸', who: 'designChief' },
  },
  detail: 'blade-desk/process/designreport/detail',
  seeds: [
    { by: people.projectManager, project: 23, record: { reportType: '1', designChief: people.designer.id } },
    {
      by: people.projectManager,
      project: 0,
      record: { ...briefing, designChief: people.designer.id },
      finished: true,
    },
  ],
})
