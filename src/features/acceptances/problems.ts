import { answers, choice, longText, photos, rows, text, type Field } from '@/blocks/forms/fields'
import { check, eachRow, needed, onlyIf, type Check } from '@/common/checks'
import { listOf, same } from '@/common/util'

export interface ProblemRow {
  title: string
  textNotes: string
  beforePhotos: string
  /** The rectification, which is entered at a desk. */
  afterText: string
  afterPhoto: string
}

/** What an acceptance has found wrong. */
export interface Problems {
  /** "1" nothing, "2" what the rows say. */
  problems?: string
  evMap?: { problemsList?: ProblemRow[] }
  /** The rows of `evMap`, while the record stands on a page. */
  problemsList?: ProblemRow[]
}

export function unpackProblems(record: Problems): void {
  record.problemsList = listOf(record.evMap?.problemsList)
}

export const withPackedProblems = <R extends Problems>({ problemsList = [], ...record }: R) => ({
  ...record,
  evMap: { ...record.evMap, problemsList },
})

export const hasProblems = ({ problems }: Problems) => same(problems, 2)
const rowsOf = ({ problemsList }: Problems) => listOf(problemsList)
const newRow = (): ProblemRow => ({
  title: '',
  textNotes: '',
  beforePhotos: '',
  afterText: '',
  afterPhoto: '',
})

export const problemFields: Field<Problems>[] = [
  choice('是否存在问题', 'problems', answers(['1', '否'], ['2', '是']), {
    clearable: true,
    changed(record) {
      if (hasProblems(record) && !rowsOf(record).length) record.problemsList = [newRow()]
    },
  }),
  rows<Problems, ProblemRow>('problemsList', {
    when: hasProblems,
    caption: (_, number) => `问题${number}`,
    fields: [
      text('标题', 'title', { hint: '请输入标题名称' }),
      longText('问题描述：', 'textNotes', { hint: '请输入问题描述' }),
      photos('问题照片', 'beforePhotos', { media: { limit: Infinity, removalTitle: '提示' } }),
    ],
    add: { text: '添加问题', row: newRow },
    removable: () => true,
  }),
]

export const problemChecks = (unanswered: string, noRow: string): Check<Problems>[] => [
  needed('problems', unanswered),
  onlyIf(hasProblems, [
    check((record) => !rowsOf(record).length, noRow, { at: 'problemsList' }),
    eachRow(rowsOf, (_, number) => [
      needed('title', `请填写第${number}条问题列表的标题`),
      needed('textNotes', `请填写第${number}条问题列表的问题描述`),
      needed('beforePhotos', `请上传第${number}条问题列表的问题照片`),
    ]),
  ]),
]
