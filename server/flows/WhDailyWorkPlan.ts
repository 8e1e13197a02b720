/*
 * Describes the approval of a maintenance work plan by the supervisor and then the area manager,
 * with a way back from both. The steps carry statuses 14 to 17, one higher than in the
 * construction plan's flow.
 */
import { people } from '../people'
import { beginWork } from '../signins'
import { flow } from '../workflow'

export default flow({
  key: 'WhDailyWorkPlan',
  name: '每日作业计划审核(维护)',
  category: 'flow_32',
  categoryName: '维护作业计划',
  steps: {
    supervisor: {
      name: '现场监理审核',
      status: 14,
      who: 'auditCauseUser',
      next: { ok: 'manager', '': 'returned' },
    },
    manager: {
      name: '澜岫区域经理审核',
      status: 15,
      who: 'areaManager',
      next: { ok: 'approved', '': 'returned' },
    },
    approved: { name: '收阅审核结果', status: 16, who: 'createUser' },
    returned: { name: '收阅退回意见', status: 17, who: 'constructUser' },
  },
  detail: 'orvex/wh/dailywork/detail',
  // The text must match the status of `approved`. A returned plan ends with '17', and no work
  // begins.
  end: (plan, platform) => {
    if (plan.status === '16') beginWork(platform, plan)
  },
  seeds: [
    { by: people.worker, project: 3, record: { auditCauseUser: people.supervisor.id } },
    {
      by: people.worker,
      project: 8,
      step: 'manager',
      record: { auditCauseUser: people.supervisor.id, areaManager: people.areaManager.id },
    },
  ],
})
