import { choice, longText, type Field } from '@/blocks/forms/fields'
import type { Person } from '@/blocks/persons/persons'
import type { CardSet } from '@/blocks/persons/card-sets'
import { onlyIf } from '@/common/checks'
import { request } from '@/common/helper'
import type { Plan } from '@/features/plans/plan'
import { giveSheet, listIntact, storedList } from '@/features/sign-ins/checklist'
import { hasFailed, verdicts, type Company } from '@/features/sign-ins/rows'
import type { SignIn } from '@/features/sign-ins/sign-in'

/** What the city and the province look at when they judge a finished sign-in, in a task or from a list. */

/** A plan with the people on it. */
export interface AuditedPlan extends Plan {
  projectType?: string
  projectTypeStr?: string
  consters?: Person[]
  specialers?: Person[]
  workers?: Person[]
}

export interface AuditView {
  /** The paths that tell the sign-in and its plan. */
  detail: string
  plan: string
  planFields: Field<AuditedPlan>[]
  cards: CardSet
  fields: Field<SignIn>[]
}

export const paths = {
  construction: { detail: 'js/scene/signin/detail', plan: 'orvex/js/dailywork/workAndSigninDetail' },
  maintenance: { detail: 'wh/scene/signin/detail', plan: 'orvex/wh/dailywork/workAndSigninDetail' },
  base: { detail: 'scene/signin/detail', plan: 'orvex/dailywork/workAndSigninDetail' },
}

export const requestPlan = async ({ plan }: AuditView, id: string): Promise<AuditedPlan> =>
  (await request<AuditedPlan | null>(plan, { id })) ?? {}

export const prepare = (signIn: SignIn) => giveSheet(signIn, storedList(signIn))

export const always = (field: Field<AuditedPlan>): Field<AuditedPlan> => ({ ...field, when: undefined })

export const verdictField = ({ name, verdict }: Company) =>
  choice<SignIn>(`${name}公司审核是否合格:`, verdict, verdicts)

/** Who can't read the items can only refuse them. */
export const readableIfPassed = (company: Company) =>
  onlyIf<SignIn>((signIn) => !hasFailed(company)(signIn), [listIntact])

export const opinionField = ({ name, opinion }: Company) =>
  longText<SignIn>(`${name}公司审核意见`, opinion, { hint: `${name}公司审核意见` })
