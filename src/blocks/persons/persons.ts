import { reactive } from 'vue'
import { request } from '@/common/helper'
import { isChosen, listOf } from '@/common/util'

/** The people whom a day's work names: who manages it, who does special trades, and everybody else on site. */
export type PersonKind = 'manager' | 'specialist' | 'worker'

/** Documents that the registers keep as pictures: a list of links, or one link on the oldest records. */
export type PersonDocument =
  'accidentFile' | 'certFile' | 'fiveriskFile' | 'insuranceFile' | 'laborFile' | 'specialFile'

type Documents = { [name in PersonDocument]?: string } & { [name in `${PersonDocument}List`]?: string[] }

/** A person as one of the three registers knows them; each register fills only some of the fields. */
export interface Person extends Documents {
  id: string
  name: string
  card?: string
  phone?: string
  roleName?: string
  deptName?: string
  companyName?: string
  /** The special trade. */
  personnelTypeName?: string
  /** When the labour contract ends. */
  expirDate?: string
  /** When the social insurance ends. */
  fiverDate?: string
  /** When the accident insurance ends. */
  expirationTime?: string
  warrantyNum?: string
  /** The insured sum, in units of 10,000 yuan. */
  warrantyMoney?: string
  insuranceName?: string
}

interface PersonGroup {
  heading: string
  /** Where a plan keeps the comma-joined ids, and the names beside them. */
  ids: 'constId' | 'specialId' | 'workerId'
  names: 'constName' | 'specialName' | 'workerName'
  /** Answers the records of comma-joined ids. */
  register: string
}

export const personGroups: Record<PersonKind, PersonGroup> = {
  manager: {
    heading: '项目管理人员',
    ids: 'constId',
    names: 'constName',
    register: 'blade-user/listById',
  },
  specialist: {
    heading: '现场作业人员-特种人员',
    ids: 'specialId',
    names: 'specialName',
    register: 'system/specialperson/listById',
  },
  worker: {
    heading: '现场作业人员-非特种人员',
    ids: 'workerId',
    names: 'workerName',
    register: 'system/workerrealname/listById',
  },
}

/** The groups in the order in which they show. */
export const personKinds = Object.keys(personGroups) as PersonKind[]

export interface PersonLists extends Record<PersonKind, Person[]> {
  /** Ask again for the groups that didn't load. */
  retries?: { [kind in PersonKind]?: () => Promise<void> }
}

export async function loadPersons(kind: PersonKind, ids: string): Promise<Person[]> {
  return listOf(await request<Person[]>(personGroups[kind].register, { ids }))
}

/** The people whom a record names by their ids; each list fills when its own answer comes. */
export function personListsOf(record: { [ids in PersonGroup['ids']]?: string }): PersonLists {
  const retries: PersonLists['retries'] = reactive({})
  const lists = reactive<PersonLists>({ manager: [], specialist: [], worker: [], retries })
  const fill = async (kind: PersonKind) => {
    const ids = record[personGroups[kind].ids]
    if (!ids || !isChosen(ids)) return
    try {
      lists[kind].push(...(await loadPersons(kind, ids)))
      delete retries[kind]
    } catch (failure) {
      retries[kind] = () => fill(kind)
      throw failure
    }
  }
  void fill('worker')
  void fill('manager')
  void fill('specialist')
  return lists
}
