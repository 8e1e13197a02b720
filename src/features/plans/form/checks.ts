import { now } from '@/platform/clock'
import { isValidateMobile } from '@/common/util'
import { inFirePeriod, type Condition } from '../conditions'
import type { Plan } from '../plan'
import { deadlineProblem, warningProblem } from '../rules'
import type { Entry } from './fields'

/** A check of a plan before it is sent. */
export interface PlanCheck {
  /** The field that comes into sight when the check fails. */
  name: Entry
  /** The plan can't go without this field. */
  needed?: boolean
  /** What the user is told; nothing when the check is passed. */
  problem: (plan: Plan) => string | false | undefined
  /** The text is long, or final: it waits until it has been read. */
  waits?: boolean
}

/** The first check that a plan fails, in the order in which they stand, with its text. */
export function firstFailure(plan: Plan, checks: PlanCheck[]): (PlanCheck & { text: string }) | undefined {
  for (const check of checks) {
    const text = check.problem(plan)
    if (text) return { ...check, text }
  }
  return undefined
}

export const needed = (name: Entry, text: string, when: Condition = () => true): PlanCheck => ({
  name,
  needed: true,
  problem: (plan) => when(plan) && !plan[name] && text,
})

export const mobile = (text: string): PlanCheck => ({
  name: 'telephone',
  problem: ({ telephone }) => !isValidateMobile(telephone ?? '') && text,
})

/** An answer that this form can't take: such a plan needs documents, and those are filed at a desk. */
const deskOnly = (name: Entry, text: string, when: Condition = () => true): PlanCheck => ({
  name,
  problem: (plan) => when(plan) && plan[name] === '2' && text,
  waits: true,
})

export const deadline: PlanCheck = {
  name: 'workDateTime',
  problem: (plan) => inFirePeriod(plan) && deadlineProblem(plan.workDateTime ?? '', now()),
  waits: true,
}

export const warning: PlanCheck = { name: 'warningLevel', problem: warningProblem, waits: true }

export const noScheme = deskOnly(
  'isNeedScheme',
  '该作业计划涉及上传施工方案，请使用PC端进行计划填报！否则请勾选不涉及施工方案上传！',
)

const reportText = '该作业计划涉及上传割接申请报告，请使用PC端进行计划填报！否则请勾选否！'
export const noReport = (name: Entry, when: Condition) => deskOnly(name, reportText, when)
