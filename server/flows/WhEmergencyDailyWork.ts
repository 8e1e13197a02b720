/*
 * Describes the approval of urgent maintenance work in two stages, city and then province, either
 * of which can return it. Variables sent with the city's completion are written to the record
 * before the next step looks up its person, so that completion can name who decides in
 * `proQuailtyCenter`.
 */
import { people } from '../people'
import { flow } from '../workflow'

export default flow({
  key: 'WhEmergencyDailyWork',
  name: '紧急作业审核(维护)',
  category: 'flow_36',
  categoryName: '维护紧急作业',
  steps: {
    city: {
      name: '地市分管领导审核',
      status: 8,
      who: 'cityLeaderUser',
      next: { ok: 'province', '': 'returned' },
    },
    province: {
      name: '省质检中心审核',
      status: 9,
      who: 'proQuailtyCenter',
      next: { ok: 'approved', '': 'returned' },
    },
    approved: { name: '收阅审核结果', status: 12, who: 'createUser' },
    returned: { name: '收阅退回意见', status: 13, who: 'constructUser' },
  },
  detail: 'orvex/wh/dailywork/detail',
  seeds: [
    {
      by: people.worker,
      project: 8,
      record: { cityLeaderUser: people.areaManager.id, proLeaderUser: people.provinceReviewer.id },
    },
    {
      by: people.worker,
      project: 18,
      step: 'province',
      record: { proQuailtyCenter: people.provinceReviewer.id },
    },
  ],
})
