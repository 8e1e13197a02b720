/*
 * Defines the two tasks around design drawings: circulating them with a briefing, and
 * acknowledging them with an opinion. Each has its path, its fields and an action that checks the
 * record and picks the variables to send. The `slots` list feeds the record's type, the upload
 * fields, the check for at least one drawing and the variables sent, so a new kind of document is
 * added there.
 */
import { byName, documents, given, heading, longText, pick, type Field } from '@/blocks/forms/fields'
import type { TaskAction } from '@/blocks/workflow/task'
import { check, needed, onlyIf } from '@/common/checks'
import { same } from '@/common/util'
import { askUser } from '@/platform/dialogs'

/**
 * The order matters beyond the display: `circulate` counts the first five as drawings. With only
 * fileReport5 and fileReport6 filled, its check still fails.
 */
const slots = [
  ['fileReport', '现场布置图'],
  ['fileReport1', '塔基专业图纸'],
  ['fileReport2', '配套专业图纸'],
  ['fileReport3', '外市电专业图纸'],
  ['fileReport4', '塔材专业图纸'],
  ['fileReport5', '机房专业图纸'],
  ['fileReport6', '其他资料'],
] as const

/** What the design unit circulates, and each party to the project acknowledges. */
export interface Drawings extends Partial<Record<(typeof slots)[number][0], string>> {
  projectName: string
  /** The briefing, its day, and who gave it. */
  content?: string
  uploadDate?: string
  designChiefName?: string
  /** "1" drawings, "2" a change to them. */
  reportType?: number | string
  /** Who acknowledges; 4 is the supervision unit, which names its site supervisor and its specialist here. */
  userType?: number | string
  person1?: { id: string; name: string }[]
  person3?: { id: string; name: string }[]
  personUser1?: string
  personUser3?: string
  opinion?: string
  remark?: string
}

const project = given<Drawings>('项目名称', 'projectName')
const files = (options: { none?: string; editable?: () => boolean } = {}): Field<Drawings>[] => [
  heading('图纸'),
  ...slots.map(([name, label]) => documents<Drawings>(label, name, { hint: `上传${label}`, ...options })),
]

export const circulationPath = 'blade-desk/process/designreport/detail'

export const circulationFields: Field<Drawings>[] = [
  project,
  longText('交底内容', 'content', { hint: '交底内容' }),
  ...files(),
]

export const circulate: TaskAction<Drawings> = {
  text: '提交',
  deed: 'send',
  checks: [
    needed('content', '请填写交底内容'),
    // The last two are no drawings of the site's works.
    check((drawings) => !slots.slice(0, 5).some(([name]) => drawings[name]), '请至少上传一种设计图纸传阅', {
      at: 'fileReport',
    }),
  ],
  before: () => askUser('图纸是否已完整上传？'),
  // Every slot is sent, an unused one as an empty text.
  send: (drawings) => ({
    flag: 'ok',
    variables: {
      content: drawings.content,
      ...Object.fromEntries(slots.map(([name]) => [name, drawings[name] ?? ''])),
    },
  }),
}

export const acknowledgementPath = 'blade-desk/process/designreportaccept/detail'

const titles: Partial<Record<string, string>> = { 1: '收阅设计图纸', 2: '收阅设计变更' }
/**
 * Without drawings, or with a type not listed, the title is empty; reportType 2 gives the second
 * one.
 */
export const acknowledgementTitle = (drawings?: Drawings) => titles[drawings?.reportType ?? ''] ?? ''

/**
 * Decides both whether the two pickers show and whether they must be answered, so no hidden field
 * can block the task. With userType 4 and reportType 2, a change to the drawings, nobody is
 * assigned.
 */
const assigns = ({ userType, reportType }: Drawings) => same(userType, 4) && same(reportType, 1)

const briefing: Field<Drawings>[] = [
  project,
  given('交底内容', 'content', { below: true }),
  given('交底日期', 'uploadDate'),
  given('交底人', 'designChiefName'),
]
const opinion = longText<Drawings>('交底意见', 'opinion', { hint: '交底意见' })

/**
 * The documents can only be looked at here, and an empty slot says that it has none.
 */
export const acknowledgementFields: Field<Drawings>[] = [
  ...briefing,
  ...files({ none: '暂无附件', editable: () => false }),
  heading('收阅'),
  pick('现场监理', 'personUser1', ({ person1 }) => byName(person1), { when: assigns, required: true }),
  pick('专监', 'personUser3', ({ person3 }) => byName(person3), { when: assigns, required: true }),
  opinion,
  longText('备注', 'remark', { hint: '备注' }),
]

export const acknowledgedFields: Field<Drawings>[] = [...briefing, ...files(), heading('收阅'), opinion]

export const acknowledge: TaskAction<Drawings> = {
  text: '收阅',
  deed: 'send',
  checks: [
    onlyIf(assigns, [needed('personUser3', '请分配专监'), needed('personUser1', '请分配现场监理')]),
    needed('opinion', '请输入交底意见'),
  ],
  // An empty remark is left out altogether, unlike the empty slots of `circulate`.
  send: ({ opinion, personUser1, personUser3, remark }) => ({
    flag: 'ok',
    variables: { opinion, personUser1, personUser3, ...(remark && { remark }) },
  }),
}
