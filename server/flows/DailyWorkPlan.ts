/*
 * Describes the two-stage approval of a construction work plan: the supervisor decides first, then
 * the area manager, and a completion without a flag returns the plan at either stage. `who` names
 * the record's field that holds the person. Both reading steps have no `next`, so completing one
 * ends the process.
 */
import { people } from '../people'
import { beginWork } from '../signins'
import { flow } from '../workflow'

export default flow({
  key: 'DailyWorkPlan',
  name: '每日作业计划审核(建设)',
  category: 'flow_31',
  categoryName: '建设作业计划',
  steps: {
    supervisor: {
      name: '现场监理审核',
      status: 13,
      who: 'auditCauseUser',
      next: { ok: 'manager', '': 'returned' },
    },
    manager: {
      name: '澜岫区域经理审核',
      status: 14,
      who: 'areaManager',
      next: { ok: 'approved', '': 'returned' },
    },
    approved: { name: '收阅审核结果', status: 15, who: 'createUser' },
    returned: { name: '收阅退回意见', status: 16, who: 'constructUser' },
  },
  detail: 'orvex/js/dailywork/detail',
  // Runs after a reading step too, so the status tells the outcome: '15' was agreed to, '16' was
  // returned and begins nothing.
  end: (plan, platform) => {
    if (plan.status === '15') beginWork(platform, plan)
  },
  seeds: [
    { by: people.worker, project: 0, record: { auditCauseUser: people.supervisor.id } },
    {
      by: people.worker,
      project: 1,
      step: 'manager',
      record: { auditCauseUser: people.supervisor.id, areaManager: people.areaManager.id },
    },
    {
      by: people.worker,
      project: 6,
      step: 'manager',
      record: { auditCauseUser: people.supervisor.id, areaManager: people.areaManager.id },
    },
  ],
})
