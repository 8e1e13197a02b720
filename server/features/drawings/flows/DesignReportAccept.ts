import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'DesignReportAccept',
  name: '收阅设计图纸',
  category: 'flow_7',
  categoryName: '收阅设计图纸',
  steps: {
    read: { name: '收阅设计图纸', who: 'reader' },
  },
  detail: 'blade-desk/process/designreportaccept/detail',
  seeds: [
    {
      by: people.designer,
      project: 0,
      record: { reportType: '1', userType: '3', reader: people.chiefSupervisor.id },
    },
    {
      by: people.designer,
      project: 24,
      record: { reportType: '2', userType: '1', reader: people.areaManager.id },
    },
  ],
})
