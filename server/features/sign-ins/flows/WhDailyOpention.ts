import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'WhDailyOpention',
  name: '现场作业打卡(维护)',
  category: 'flow_38',
  categoryName: '维护现场打卡',
  steps: {
    signIn: { name: '现场人员打卡', status: 3, who: 'videoStartUser', next: { ok: 'manager' } },
    manager: { name: '施工项目经理审核', status: 4, who: 'consManUser', next: { '': 'signIn' } },
  },
  detail: 'wh/scene/signin/detail',
  end: (signIn) => {
    signIn.status = '5'
  },
  seeds: [
    {
      by: people.worker,
      project: 3,
      record: { videoStartUser: people.worker.id, dailySgxmjl: people.constructionManager.id },
    },
    {
      by: people.worker,
      project: 8,
      step: 'manager',
      record: { videoStartUser: people.worker.id, consManUser: people.constructionManager.id },
    },
  ],
})
