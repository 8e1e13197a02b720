import { inject, provide, reactive, ref, toRaw, toRef, toRefs, watch, type InjectionKey, type Ref } from 'vue'
import { useNewRecord, type Shown } from '@/blocks/records'
import { request } from '@/common/helper'
import { isRecord, same, splitList } from '@/common/util'
import { useDictionary } from '@/blocks/dictionary'
import {
  loadPersons,
  personGroups,
  personKinds,
  type PersonKind,
  type PersonLists,
} from '@/blocks/persons/persons'
import type { Project } from '@/blocks/pickers/records'
import { onShow } from '@/platform/pages'
import { hasSpecialists } from '../conditions'
import type { PlanLine } from '../line'
import type { Plan } from '../plan'
import type { Dictionaries } from './fields'

/** A plan that somebody is writing, as the fields of its form share it. */
export interface PlanForm {
  line: PlanLine
  plan: Plan
  people: PersonLists
  /** For each group, how many answers about chosen people are still on their way. */
  awaited: Record<PersonKind, number>
  /** The chosen project, whole. */
  project: Ref<Project | undefined>
  dictionaries: Dictionaries
  /** Puts people on the plan by their ids, joined with ",". */
  addPersons: (kind: PersonKind, ids: string) => Promise<void>
  /** Asks for the people of a group who were chosen and have no card. */
  loadMissing: (kind: PersonKind) => Promise<void>
  /** The plan as the frame of its page needs it. */
  source: Shown<Plan>
  /** The plan has been filed. */
  sent: () => void
}

const formKey: InjectionKey<PlanForm> = Symbol('plan form')

/** The form that a field stands in. */
export function usePlanForm(): PlanForm {
  const form = inject(formKey)
  if (!form) throw new Error('a plan field stands in a plan form only')
  return form
}

/** Runs when the page shows, and when this has changed: once when its user comes back with the change. */
export function onShowOrChange(value: () => unknown, run: (hasChanged: boolean) => unknown): void {
  const shows = ref(0)
  onShow(() => (shows.value += 1))
  watch([value, shows], ([now], [before]) => run(now !== before))
}

/** What the draft of a plan holds. */
interface PlanDraft {
  plan: Plan
  project?: Project
  /** The names that were corrected on the workers' cards, by their ids. */
  workerNames: Record<string, string>
}

/** Starts an empty plan. */
export function startPlanForm(line: PlanLine): PlanForm {
  const { blank, ownUnit, authorManages } = line.form
  const draft = useNewRecord<PlanDraft>({ plan: blank, workerNames: {} })
  const { plan } = draft.record
  const people = reactive<PersonLists>({ manager: [], specialist: [], worker: [] })
  const awaited = reactive({ manager: 0, specialist: 0, worker: 0 })
  const project = toRef(draft.record, 'project')
  const dictionaries = reactive(
    Object.fromEntries(line.form.dictionaries.map((code) => [code, useDictionary(code)])),
  )
  const source = reactive({ ...toRefs(draft), record: plan, drop })
  const form: PlanForm = {
    line,
    plan,
    people,
    awaited,
    project,
    dictionaries,
    addPersons,
    loadMissing,
    source,
    sent: draft.sent,
  }
  provide(formKey, form)

  void draft.restored.then(() => {
    for (const kind of personKinds) void awaitPersons(kind, plan[personGroups[kind].ids])
  })

  watch(
    () => new Map(people.worker.map(({ id, name }) => [id, name])),
    (names, former) => {
      for (const [id, name] of names)
        if (name !== (former.get(id) ?? name)) draft.record.workerNames[id] = name
    },
  )

  if (ownUnit) onShow(takeOwnUnit)

  async function takeOwnUnit() {
    const me = await request<{ id: string; deptId: string; deptName: string }>('blade-user/myInfo')
    if (!isRecord(me)) return
    await draft.restored
    const own = { workerCompany: me.deptId, workerCompanyName: me.deptName }
    draft.preset(({ plan }) => Object.assign(plan, own, authorManages && { constId: String(me.id) }))
    if (!authorManages) return
    const known = splitList(plan.constId)
    if (!known.some((id) => same(id, me.id))) plan.constId = [...known, me.id].join()
    await (missingPersons(form, 'manager').length ? awaitPersons : showPersons)('manager', plan.constId)
  }

  function drop() {
    draft.drop()
    for (const kind of personKinds) {
      people[kind] = []
      void loadMissing(kind)
    }
  }

  function loadMissing(kind: PersonKind): Promise<void> {
    return awaitPersons(kind, missingPersons(form, kind).join())
  }

  async function addPersons(kind: PersonKind, ids: string) {
    const { ids: name } = personGroups[kind]
    plan[name] = [...splitList(plan[name]), ids].join()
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
      const isWanted = splitList(plan[personGroups[kind].ids]).some((id) => same(id, person.id))
      const isShown = people[kind].some(({ id }) => same(id, person.id))
      if (!isWanted || (isShown && authorManages)) continue
      const name = (kind === 'worker' && draft.record.workerNames[person.id]) || person.name
      people[kind].push({ ...person, name })
    }
  }

  return form
}

/** The ids of those who were chosen for a group that shows, and whose records have not come. */
export function missingPersons({ plan, people }: PlanForm, kind: PersonKind): string[] {
  if (kind === 'specialist' && !hasSpecialists(plan)) return []
  const chosen = new Set(splitList(plan[personGroups[kind].ids]))
  return [...chosen].filter((id) => !people[kind].some((person) => same(person.id, id)))
}

/** Leaves only those on the plan whose cards show. */
export function removeMissing({ plan, people }: PlanForm, kind: PersonKind): void {
  plan[personGroups[kind].ids] = people[kind].map(({ id }) => id).join()
}

/** Takes a card away, and the person out of the plan unless a second card shows them. */
export function removePerson({ plan, people }: PlanForm, kind: PersonKind, position: number): void {
  const [removed] = people[kind].splice(position, 1)
  const { ids: name } = personGroups[kind]
  const others = splitList(plan[name]).filter((id) => !same(id, removed.id))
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
