import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'VideoReport',
  name: '远程视频检查',
  category: 'flow_15',
  categoryName: '远程会审',
  steps: {
    decide: { name: '会审结果确认', status: 1, who: 'reviewer' },
  },
  detail: 'blade-desk/process/videoreport/detail',
  seeds: [
    {
      by: people.projectManager,
      project: 1,
      record: { checkType: '2', checkTypeStr: '远程会审', reviewer: people.areaManager.id },
    },
  ],
})
