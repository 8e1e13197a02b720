import { needed, type Check } from '@/common/checks'
import { getTaskUser, isAt } from '@/common/util'
import { longText, type Field } from '@/blocks/forms/fields'
import type { CardSet } from '@/blocks/persons/card-sets'
import type { Plan } from '@/features/plans/plan'
import { closePage, nextPerson, type StepEnd, type TaskAction } from '@/blocks/workflow/task'

/** What reviewers leave on a plan: their opinions, their names and when it was. */
interface ReviewTexts {
  designWorkload: string
  quantityDone: string
  requiredDays: string
  auditCauseThree: string
  auditCauseThreeTime: string
  areaManagerUser: string
  areaManagerUserName: string
  areaManagerAudit: string
  areaManagerAuditTime: string

  auditCause: string
  auditCauseTime: string

  auditCauseTwo: string
  auditCauseTwoTime: string
  cityLeaderUserAudit: string
  cityLeaderUserName: string
  cityLeaderUserTime: string
  proLeaderUser: string
  proLeaderUserName: string
  proLeaderUserAudit: string
  proLeaderUserTime: string
}

export type ReviewField = keyof ReviewTexts

export interface ReviewedPlan extends Plan, Partial<ReviewTexts> {
  /** The area managers who may review the plan next. */
  qypersonList?: { id: string; name: string }[]
}

/** A page where plans are reviewed, or where a finished review is read. */
export interface PlanReview {
  title: string
  /** Where the back control leads when no page is below. */
  backTo?: string
  /** Answers the plan. */
  detail: string
  rows: Field<ReviewedPlan>[]
  cards: CardSet
  /** The rows of the review itself; whoever decides fills in those that the present step asks for. */
  opinions: Field<ReviewedPlan>[]
  decision?: Decision
  reading?: Reading
  /** Asks for what the record of a plan lacks. */
  complete?: (plan: ReviewedPlan) => Promise<ReviewedPlan>
}

/** The steps that decide, and their two buttons. */
export interface Decision {
  agree: string
  disagree: string
  steps: ReviewStep[]
}

/** What has to be filled in, and what is said when it is missing. It goes along under its own name. */
export type Question = [field: ReviewField, missing: string]

export interface ReviewStep {
  /** The plan's status at this step. */
  status: number
  /** What is asked before the opinion. */
  first?: Question[]
  /** Its answer is the comment of the step, too. */
  opinion: Question
  /** What only another step asks: it goes along empty. */
  others?: Question[]
  /** Agreeing needs somebody who decides next. */
  next?: Check<ReviewedPlan>
  /** What else the platform is told when the plan is agreed to. */
  agreed?: (plan: ReviewedPlan) => object
}

/** The step after the decision, which only takes note of it. */
export interface Reading {
  /** The statuses of this step; without them, every status at which nobody decides. */
  at?: number[]
  send: (plan: ReviewedPlan) => StepEnd
}

/** Takes note of a decision, and sends its opinion on: the empty text when there is none. */
export const passOn =
  (opinion: ReviewField): Reading['send'] =>
  (plan) => {
    const comment = plan[opinion] ?? ''
    return { flag: 'ok', comment, variables: { [opinion]: comment } }
  }

/** The step at which the plan waits for a decision. */
export const stepOf = ({ decision }: PlanReview, plan: ReviewedPlan): ReviewStep | undefined =>
  decision?.steps.find(({ status }) => isAt(status)(plan))

/** The buttons for a plan as it stands. */
export function actionsOf(review: PlanReview, plan: ReviewedPlan): TaskAction<ReviewedPlan>[] {
  const { decision, reading } = review
  const step = stepOf(review, plan)
  if (decision && step) return [agreement(decision.agree, step), refusal(decision.disagree, step)]
  if (!reading || (reading.at && !isAt(...reading.at)(plan))) return []
  return [{ text: '收阅', deed: 'send', send: reading.send }, closePage]
}

function agreement(text: string, step: ReviewStep): TaskAction<ReviewedPlan> {
  const { next, agreed } = step
  return {
    text,
    deed: 'send',
    checks: [...answered(step), ...(next ? [next] : [])],
    send: (plan) => ({ flag: 'ok', ...decided(step, plan, agreed?.(plan)) }),
  }
}

/** A refusal is a decision without a flag: the plan goes back to whoever filed it. */
function refusal(text: string, step: ReviewStep): TaskAction<ReviewedPlan> {
  return {
    text,
    deed: 'refuse',
    checks: [...answered(step), nextPerson(({ createUser }) => createUser)],
    send: (plan) => decided(step, plan, { constructUser: getTaskUser(plan.createUser ?? '') }),
  }
}

/** In the order in which they are missed. */
const questionsOf = ({ first = [], opinion }: ReviewStep) => [...first, opinion]
const answered = (step: ReviewStep) =>
  questionsOf(step).map(([field, missing]) => needed<ReviewedPlan>(field, missing))

/** The answers of a step, and what else the platform is told. */
function decided(
  { first = [], opinion: [opinion], others = [] }: ReviewStep,
  plan: ReviewedPlan,
  more?: object,
): StepEnd {
  const answers = [...first.map(([field]) => [field, plan[field]]), ...others.map(([field]) => [field, ''])]
  const variables = { [opinion]: plan[opinion], ...more, ...Object.fromEntries(answers) }
  return { comment: plan[opinion], variables }
}

/** The rows of the review; those that the present step asks for are filled in. */
export function opinionFields(review: PlanReview, plan: ReviewedPlan): Field<ReviewedPlan>[] {
  const step = stepOf(review, plan)
  const asked = step ? questionsOf(step) : []
  return review.opinions.map((row) => {
    const { label, hint, when } = row
    const [name] = asked.find(([field]) => field === row.name) ?? []
    return name ? longText(label, name, { hint, when, required: true, lines: 1 }) : row
  })
}
