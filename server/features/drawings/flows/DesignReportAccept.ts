import { candidates, people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'
import { briefing } from '../briefing'

export default flow({
  key: 'DesignReportAccept',
  name: '收阅设计图纸',
  category: 'flow_7',
  categoryName: '收阅设计图纸',
  steps: {
    read: { name: '收阅设计图纸', who: 'reader' },
  },
  detail: 'blade-desk/process/designreportaccept/detail',
  present: () => ({ person1: candidates('superscene'), person3: candidates('superchief', 'superscene') }),
  seeds: [
    {
      by: people.designer,
      project: 0,
      record: { ...briefing, userType: '4', reader: people.chiefSupervisor.id },
    },
    {
      by: people.designer,
      project: 24,
      record: { ...briefing, reportType: '2', userType: '1', reader: people.areaManager.id },
    },
    {
      by: people.designer,
      project: 0,
      record: { ...briefing, userType: '2', opinion: '同意按图施工', reader: people.constructionManager.id },
      finished: true,
    },
  ],
})
