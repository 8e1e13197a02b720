import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'ProjectVideoImgReport',
  name: '视频监控抓拍',
  category: 'flow_12',
  categoryName: '视频监控抓拍',
  steps: {
    review: { name: '审核抓拍图片', status: 1, who: 'superScene', next: { fail: 'escalated' } },
    escalated: { name: '安全质量专员处理', status: 2, who: 'safeUser' },
  },
  detail: 'blade-desk/process/projectvideoimgreport/detail',
  seeds: [
    { by: people.projectManager, project: 10, record: { superScene: people.supervisor.id } },
    {
      by: people.projectManager,
      project: 15,
      step: 'escalated',
      record: { superScene: people.supervisor.id, safeUser: people.safetySpecialist.id },
    },
  ],
})
