import { answers, given, longText, type Field, type Option, type PhotoOptions } from '@/blocks/forms/fields'
import type { Condition } from '@/blocks/forms/field'
import { specialist, type Escalating } from '@/blocks/workflow/specialist'
import type { TaskAction } from '@/blocks/workflow/task'
import { needed, type Check } from '@/common/checks'
import { getTaskUser, listOf, same } from '@/common/util'

/** A supervisor's check of people or material on site. One that fails goes to a safety and quality specialist. */
export interface SiteCheck extends Escalating {
  id: string
  /** 1 while it is filled in, 3 with the specialist. */
  status: number | string
  projectId: string
  projectName: string
  projectCode?: string
  buildTypeStr?: string
  constStr?: string
  supervisionStr?: string
  constructList?: { id: string; deptName: string }[]
  comment?: string
  /** How many rows had failed when it was handed in. */
  nopassNum?: number
}

/** What sets one of the checks apart. */
export interface CheckKind<R extends SiteCheck> {
  title: string
  /** Where its `detail` and its `temp-save` stand. */
  api: string
  backTo?: string
  /** Completes a record that has arrived. */
  prepare: (record: R) => void
  fields: Field<R>[]
  checks: Check<R>[]
  hasFailed: Condition<R>
  /** The lists of rows, as 暂存 sends them. */
  toSave: (record: R) => object
  /** What 提交 sends, the rows among it. */
  toSubmit: (record: R) => object
  /** When 暂存 is offered. */
  saves: Condition<R>
}

export const isOpen = ({ status }: SiteCheck) => same(status, 1)
export const isEscalated = ({ status }: SiteCheck) => same(status, 3)

/** How many rows have this answer: 1 is the good one, 2 the bad one. */
export const countOf = <Row>(rows: Row[], name: keyof Row, answer: 1 | 2) =>
  rows.filter((row) => same(row[name], answer)).length

export const header = (third: Field<SiteCheck>): Field<SiteCheck>[] => [
  given('项目名称', 'projectName'),
  given('项目编号', 'projectCode'),
  third,
  given('监理单位', 'supervisionStr'),
]
export const buildType = given<SiteCheck>('建设类型', 'buildTypeStr')

export const escalation = <R extends SiteCheck>(hasFailed: Condition<R>): Field<R> =>
  specialist<R>((record) => isOpen(record) && hasFailed(record))

export const opinion = <R extends SiteCheck>(when: Condition<R>): Field<R> =>
  longText<R>('处理意见', 'comment', { hint: '处理意见', when })

/** "提交" at the step where the record stands. */
export function submissionOf<R extends SiteCheck>(kind: CheckKind<R>, record: R): TaskAction<R> {
  const button = { text: '提交', deed: 'send' } as const
  if (isEscalated(record)) {
    const checks = [needed<R>('comment', '请输入处理意见')]
    return {
      ...button,
      checks,
      send: ({ id, comment }) => ({ flag: 'ok', comment, variables: { id, comment } }),
    }
  }
  if (!isOpen(record)) return { ...button, send: ({ comment }) => ({ flag: 'ok', comment, variables: {} }) }
  return {
    ...button,
    checks: kind.checks,
    send: ({ id, comment, safeUser }) => ({
      flag: kind.hasFailed(record) ? 'fail' : 'ok',
      comment,
      variables: { id, ...kind.toSubmit(record), safeUser: getTaskUser(safeUser) },
    }),
  }
}

export const yesOrNo = answers([1, '是'], [2, '否'])

export const anyPhotos: PhotoOptions = { limit: Infinity, removalTitle: '提示' }

export const unitsOf = ({ constructList }: SiteCheck): Option[] =>
  listOf(constructList).map(({ id, deptName }) => ({ value: id, text: deptName }))
