import { byName, given, pick, type Field } from '@/blocks/forms/fields'
import { openTaskList, type TaskAction } from '@/blocks/workflow/task'
import { needed, onlyIf } from '@/common/checks'
import { same } from '@/common/util'
import { announce } from '@/platform/dialogs'

type Place = 1 | 2 | 3

/** A unit names those who will work for it on the site: for each place its candidates, the chosen id, and the name. */
export interface Assignment
  extends
    Partial<Record<`person${Place}`, { id: string; name: string }[]>>,
    Partial<Record<`personUser${Place}` | `personName${Place}`, string>> {
  projectName: string
  /** 2 the survey unit, 3 the design unit, 4 the supervision unit. */
  personType: number | string
  buidType?: number | string
}

export const assignmentPath = 'blade-desk/process/person/detail'

const titles: Partial<Record<string, string>> = { 2: '地勘人员分配', 3: '设计人员分配', 4: '监理人员分配' }
export const assignmentTitle = (assignment?: Assignment) => titles[assignment?.personType ?? ''] ?? ''

const isBy =
  (...types: number[]) =>
  ({ personType }: Assignment) =>
    types.some((type) => same(type, personType))

const places: [label: string, Place, when: (assignment: Assignment) => boolean][] = [
  ['现场人员', 1, isBy(2, 3)],
  ['现场监理', 1, isBy(4)],
  ['安全监理', 2, isBy(4)],
  ['专监', 3, isBy(4)],
]

export const assignmentFields: Field<Assignment>[] = [
  given('项目名称', 'projectName'),
  ...places.map(([label, place, when]) =>
    pick<Assignment>(label, `personUser${place}`, (record) => byName(record[`person${place}`]), {
      when,
      required: true,
    }),
  ),
]

export const assignedFields: Field<Assignment>[] = [
  given('项目名称', 'projectName'),
  ...places.map(([label, place, when]) => given<Assignment>(label, `personName${place}`, { when })),
]

const assign: TaskAction<Assignment> = {
  text: '分配',
  deed: 'send',
  checks: [
    needed('personUser1', '请分配地勘现场人员', isBy(2)),
    needed('personUser1', '请分配设计现场人员', isBy(3)),
    onlyIf(isBy(4), [
      needed('personUser3', '请分配专监'),
      needed('personUser1', '请分配现场监理'),
      needed('personUser2', '请分配安全监理'),
    ]),
  ],
  before(assignment) {
    const goesOnByVideo = isBy(3)(assignment) && same(assignment.buidType, 1)
    return !goesOnByVideo || announce('请设计负责人使用云平台APP应用页面视频查勘功能继续处理流程。')
  },
  send: ({ personType, personUser1, personUser2, personUser3 }) => ({
    flag: 'ok',
    variables: { personType, personUser1, personUser2, personUser3 },
  }),
  after: openTaskList,
}

/** A unit of another kind has nobody to name. */
export const assignmentActions = (assignment: Assignment) => (isBy(2, 3, 4)(assignment) ? [assign] : [])
