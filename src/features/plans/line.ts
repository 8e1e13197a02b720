import type { DictCode } from '@/blocks/dictionary'
import type { Field } from '@/blocks/forms/fields'
import type { CardSet } from '@/blocks/persons/card-sets'
import type { Project } from '@/blocks/pickers/records'
import type { Check } from '@/common/checks'
import type { Dictionaries } from './form/fields'
import type { Plan } from './plan'

/** All that sets the plans of one business line apart from those of the others. */
export interface PlanLine {
  /** Where the platform keeps these plans. */
  api: string
  /** Where their pages stand. */
  pages: string
  list: {
    title: string
    /** Answers a page of plans. */
    path: string
    placeholder: string
    /** The field that names the crew leader. */
    leader: 'workerManagerName' | 'workerManagerNameStr'
  }
  detail: {
    title: string
    rows: Field<Plan>[]
    cards: CardSet
    /** A cancellation sends the hours as people write them. */
    sendsHoursInWords: boolean
    /** Old plans name people who are in no register. */
    namesOutsiders?: boolean
  }
  cancel: { title: string }
  form: LineForm
}

/** What the form of a line asks, and what it checks before a plan is sent. */
export interface LineForm {
  title: string
  /** The plan before anybody has entered anything: all that is sent in any case. */
  blank: Plan
  fields: (dictionaries: Dictionaries) => Field<Plan>[]
  /** The dictionaries that its rules read. */
  dictionaries: DictCode[]
  takeProject: TakeProject
  /** The user's own company does the work; otherwise the company is chosen. */
  ownUnit: boolean
  /** The author is one of the managers, nobody stands on the plan twice, and names go with the ids. */
  authorManages: boolean
  cards: CardSet
  checks: Check<Plan>[]
  /** Before a plan in the fire period is sent, its author confirms the risk class. */
  confirmsFireRisk: boolean
  /** An empty answer means that the platform has not saved the plan. */
  answersWhenSaved?: boolean
}

/** What a plan takes over from its project, and what follows from that for the fields of its form. */
export type TakeProject = (
  plan: Plan,
  project: Project,
  dictionaries: Dictionaries,
  fields: Field<Plan>[],
) => void
