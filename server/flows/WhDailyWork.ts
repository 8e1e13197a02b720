/*
 * Describes the review of a cancelled maintenance plan. With the flag 'ok' or with none, the
 * reviewer's answer leads to the same reading step, so status goes from 4 to 2 in both cases and
 * does not tell which answer was given.
 */
import { people } from '../people'
import { flow } from '../workflow'

export default flow({
  key: 'WhDailyWork',
  name: '取消作业计划(维护)',
  category: 'flow_34',
  categoryName: '维护取消作业',
  steps: {
    review: { name: '取消作业审核', status: 4, who: 'auditCauseUser', next: { ok: 'read', '': 'read' } },
    read: { name: '收阅审核结果', status: 2, who: 'createUser' },
  },
  detail: 'orvex/wh/dailywork/detail',
  seeds: [
    {
      by: people.worker,
      project: 3,
      record: {
        auditCauseUser: people.areaManager.id,
        causeTypeName: '天气原因',
        causeReason: '预报有雷雨大风，登高作业无法保证安全。',
      },
    },
    {
      by: people.worker,
      project: 13,
      record: {
        auditCauseUser: people.supervisor.id,
        causeTypeName: '天气原因',
        causeReason: '预报有雷雨大风，登高作业无法保证安全。',
      },
    },
  ],
})
