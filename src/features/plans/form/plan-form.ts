import { computed, inject, provide, reactive, shallowRef, toRaw } from 'vue'
import type { InjectionKey, ShallowRef, WritableComputedRef } from 'vue'
import { useDraft } from '@/common/draft'
import { request } from '@/common/helper'
import { same } from '@/common/util'
import { useDictionary } from '@/blocks/dictionary'
import {
  loadPersons,
  personGroups,
  personKinds,
  type PersonKind,
  type PersonLists,
} from '@/blocks/persons/persons'
import { onHandoff } from '@/blocks/pickers/handoff'
import type { Project } from '@/blocks/pickers/records'
import { onShow } from '@/platform/pages'
import { hasSpecialists } from '../conditions'
import type { PlanLine } from '../line'
import type { Plan } from '../plan'
import type { Dictionaries, Entry } from './fields'

/** A plan that somebody is writing, as the fields of its form share it. */
export interface PlanForm {
  line: PlanLine
  plan: Plan
  people: PersonLists
  /** For each group, how many answers about chosen people are still on their way. */
  awaited: Record<PersonKind, number>
  /** The chosen project, whole. */
  project: ShallowRef<Project | undefined>
  dictionaries: Dictionaries
}

const formKey: InjectionKey<PlanForm> = Symbol('plan form')

/** The form that a field stands in. */
export function usePlanForm(): PlanForm {
  const form = inject(formKey)
  if (!form) throw new Error('a plan field stands in a plan form only')
  return form
}

/** What the plan holds under this name, to show and to change. */
export function useAnswer(name: Entry): WritableComputedRef<string> {
  const { plan } = usePlanForm()
  return computed({ get: () => String(plan[name] ?? ''), set: (entered) => (plan[name] = entered) })
}

/** Starts an empty plan, and takes in what is chosen on the pages that open above the form. */
export function startPlanForm(line: PlanLine): PlanForm {
  const { blank, takeProject, ownUnit, authorManages } = line.form
  const plan = reactive<Plan>({ ...blank })
  const people = reactive<PersonLists>({ manager: [], specialist: [], worker: [] })
  const awaited = reactive({ manager: 0, specialist: 0, worker: 0 })
  const project = shallowRef<Project>()
  const dictionaries = useDictionaries(line)
  const form = { line, plan, people, awaited, project, dictionaries }
  provide(formKey, form)

  const left = useDraft(() => ({ plan, project: project.value }))
  if (left) {
    Object.assign(plan, left.plan)
    project.value = left.project
    for (const kind of personKinds) void awaitPersons(kind, plan[personGroups[kind].ids])
  }

  if (ownUnit) onShow(takeOwnUnit)
  onHandoff('TEMP_PORJECT', (chosen) => {
    project.value = chosen
    takeProject(plan, chosen, dictionaries)
  })
  if (!ownUnit) {
    onHandoff('TEMP_CONST_UNIT', ({ id, deptName }) => {
      Object.assign(plan, { workerCompany: id, workerCompanyName: deptName })
      Object.assign(plan, { workerManager: '', workerManagerName: '' })
    })
  }
  onHandoff('workerId', (ids) => addPersons('worker', ids))
  onHandoff('constId', (ids) => addPersons('manager', ids))
  onHandoff('specialId', (ids) => addPersons('specialist', ids))

  async function takeOwnUnit() {
    const me = await request<{ id: string; deptId: string; deptName: string }>('blade-user/myInfo')
    plan.workerCompany = me.deptId
    plan.workerCompanyName = me.deptName
    if (!authorManages) return
    const known = idsOf(plan.constId)
    if (!known.includes(me.id)) plan.constId = [...known, me.id].join()
    await showPersons('manager', plan.constId)
  }

  async function addPersons(kind: PersonKind, ids: string) {
    const { ids: name } = personGroups[kind]
    plan[name] = [...idsOf(plan[name]), ids].join()
    await awaitPersons(kind, ids)
  }

  async function awaitPersons(kind: PersonKind, ids?: string) {
    awaited[kind] += 1
    await showPersons(kind, ids).finally(() => (awaited[kind] -= 1))
  }

  async function showPersons(kind: PersonKind, ids?: string) {
    if (!ids) return
    for (const person of await loadPersons(kind, ids)) {
      // Whoever has been removed meanwhile stays away.
      const isWanted = idsOf(plan[personGroups[kind].ids]).some((id) => same(id, person.id))
      const isShown = people[kind].some(({ id }) => same(id, person.id))
      if (isWanted && (!isShown || !authorManages)) people[kind].push(person)
    }
  }

  return form
}

/** Takes a card away, and the person out of the plan unless a second card shows them. */
export function removePerson({ plan, people }: PlanForm, kind: PersonKind, position: number): void {
  const [removed] = people[kind].splice(position, 1)
  const { ids: name } = personGroups[kind]
  const others = idsOf(plan[name]).filter((id) => !same(id, removed.id))
  const twins = people[kind].map(({ id }) => id).filter((id) => same(id, removed.id))
  plan[name] = [...others, ...twins].join()
}

/** The plan as it is sent: the people on it are those whose cards show. */
export function writtenPlan({ line, plan, people }: PlanForm): Plan {
  const { authorManages } = line.form
  const written = { ...toRaw(plan) }
  for (const kind of personKinds) {
    // Hidden cards leave what was chosen as it stands.
    if (kind === 'specialist' && authorManages && !hasSpecialists(plan)) continue
    const { ids, names } = personGroups[kind]
    written[ids] = people[kind].map(({ id }) => id).join()
    if (authorManages) written[names] = people[kind].map(({ name }) => name).join()
  }
  return written
}

const idsOf = (ids?: string) => (ids ? ids.split(',') : [])

function useDictionaries({ form }: PlanLine): Dictionaries {
  const asked = form.sections.flatMap(({ fields }) =>
    fields.flatMap((field) => (field.kind === 'entry' ? [field.code] : [])),
  )
  // Every line presets these two for the fire period.
  const codes = new Set([...asked, 'fire_risk' as const, 'check_methods' as const])
  return reactive(Object.fromEntries([...codes].map((code) => [code, useDictionary(code)])))
}
