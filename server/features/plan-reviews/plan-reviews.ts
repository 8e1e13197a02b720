import { people } from '../../blocks/persons/people'
import { samplePlan } from '../plans/plans'
import { projects } from '../../blocks/projects/projects'
import { beginWork } from '../sign-ins/signins'
import type { Flow, Seed } from '../../machinery/workflow'

/** What the reviews of plans have in common on all lines. */

type Review = Pick<Flow, 'steps' | 'end' | 'present'>

/** A new plan; the first of its statuses differs from line to line. */
export const approval = (first: number): Review => ({
  steps: {
    supervisor: {
      name: '现场监理审核',
      status: first,
      who: 'auditCauseUser',
      signed: { time: 'auditCauseThreeTime' },
      next: { ok: 'manager', '': 'returned' },
    },
    manager: {
      name: '澜岫区域经理审核',
      status: first + 1,
      who: 'areaManager',
      signed: { time: 'areaManagerAuditTime', name: 'areaManagerUserName' },
      next: { ok: 'approved', '': 'returned' },
    },
    approved: { name: '收阅审核结果', status: first + 2, who: 'createUser' },
    returned: { name: '收阅退回意见', status: first + 3, who: 'constructUser' },
  },
  present: () => ({
    qypersonList: [people.areaManager, people.projectManager].map(({ id, name }) => ({ id, name })),
  }),
  end: (plan, platform, step) => {
    if (step === 'approved') beginWork(platform, plan)
  },
})

/** A plan that its author wants to cancel. */
export const cancellation: Review = {
  steps: {
    review: {
      name: '取消作业审核',
      status: 4,
      who: 'auditCauseUser',
      signed: { time: 'auditCauseTime' },
      next: { ok: 'cancelled', '': 'kept' },
    },
    cancelled: { name: '收阅审核结果', status: 2, who: 'createUser' },
    kept: { name: '收阅退回意见', status: 2, who: 'constructUser' },
  },
  end: (plan, _, step) => {
    const outcome =
      step === 'cancelled'
        ? { status: '5', failureReasons: plan.causeReason }
        : { status: plan.isUrgent ? '11' : '1', isCancel: '0' }
    Object.assign(plan, outcome)
  },
}

/** The last steps of a review of work that can't wait. */
export const emergencyOutcome = {
  approved: { name: '收阅审核结果', status: 12, who: 'createUser' },
  returned: { name: '收阅退回意见', status: 13, who: 'constructUser' },
}

export const endEmergency: Flow['end'] = (plan, platform, step) => {
  if (step !== 'approved') return
  beginWork(platform, plan)
  plan.status = '11'
}

/** What a supervisor who agreed has left on a plan. */
export const supervised = {
  designWorkload: '塔身吊装6节',
  quantityDone: '已完成2节',
  requiredDays: '2',
  auditCauseThree: '方案与人员已核对，同意作业。',
  auditCauseThreeTime: '2026-04-28 09:12:30',
  areaManager: people.areaManager.id,
  areaManagerUser: people.areaManager.id,
}

/** Why somebody wants to cancel. */
export const storm = { causeTypeName: '天气原因', causeReason: '预报有雷雨大风，登高作业无法保证安全。' }

/** A plan of the construction unit that waits for a review; `place` is its project's among all projects. */
export function waitingPlan(place: number, fields: object, step?: string): Seed {
  return { by: people.worker, project: place, step, record: { ...samplePlan(projects[place].id), ...fields } }
}
