import { people } from '../../../blocks/persons/people'
import { flow } from '../../../machinery/workflow'

export default flow({
  key: 'DailyOpention',
  name: '现场作业打卡(建设)',
  category: 'flow_37',
  categoryName: '建设现场打卡',
  steps: {
    signIn: { name: '现场人员打卡', status: 3, who: 'videoStartUser', next: { ok: 'manager' } },
    manager: { name: '施工项目经理审核', status: 4, who: 'consManUser', next: { '': 'signIn' } },
  },
  detail: 'js/scene/signin/detail',
  end: (signIn) => {
    signIn.status = '5'
  },
  seeds: [
    {
      by: people.worker,
      project: 0,
      record: { videoStartUser: people.worker.id, dailySgxmjl: people.constructionManager.id },
    },
    {
      by: people.worker,
      project: 5,
      step: 'manager',
      record: { videoStartUser: people.worker.id, consManUser: people.constructionManager.id },
    },
  ],
})
