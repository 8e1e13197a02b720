/*
 * Builds the fields that the sign-in pages have in common, most of them to read and a few to edit.
 * Almost all go through `row`, whose optional condition decides whether the field shows, and
 * `only` adds a further condition on copies of the fields it gets, so that the shared constants
 * stay as they are. The audit builders know no company: they get an object whose values are the
 * names of record fields, and the same code thus serves the city and the province.
 */
import { answers, choice, given, longText, own, text, type Field } from '@/blocks/forms/fields'
import type { Condition } from '@/blocks/forms/field'
import { isChosen, same } from '@/common/util'
import LegendField from './LegendField.vue'
import { hasSecondLevel, hasThirdLevel } from './rules/types'
import { isEntry, type SignIn, type SignInRecord } from './sign-in'

/** The rows of a sign-in that its pages share. */

/** A row to read. */
export const row = (label: string, name: keyof SignInRecord, when?: Condition<SignIn>) =>
  given<SignIn>(label, name, { when })

/**
 * The parameters are taken from `row`, so a condition can be passed as the third argument here
 * too.
 */
export const longRow = (...said: Parameters<typeof row>): Field<SignIn> =>
  Object.assign(row(...said), { below: true })

/** These rows, on records that the condition is true of too. */
export const only = (when: Condition<SignIn>, fields: Field<SignIn>[]): Field<SignIn>[] =>
  fields.map((field) => ({ ...field, when: (signIn) => when(signIn) && (!field.when || field.when(signIn)) }))

const project = [row('项目名称', 'projectName'), row('地市', 'cityName'), row('区县', 'areaName')]
const time = row('采集时间', 'collectTime')
const coordinates = [row('经度', 'longitude'), row('纬度', 'latitude')]

export const momentRows = [time, row('采集定位', 'address'), ...coordinates]
export const siteRows = [...project, row('打卡类型', 'workTypeName'), ...momentRows]

/** The same for the signer, who may correct the address. */
export const siteFields = (kind = '打卡类型') => [
  ...project,
  row(kind, 'workTypeName'),
  time,
  text<SignIn>('采集定位', 'address', { hint: '采集定位' }),
  ...coordinates,
]

/**
 * `levelFields` puts this same row between its pickers, so the build mode is only read even where
 * the project type can be picked.
 */
export const buildType = row('建设方式', 'buildTypeStr')
export const typeRows = [row('项目类型', 'constructionTypeStr'), buildType]
/**
 * The conditions are those of the pickers in `levelFields`. With construction type 3 neither level
 * shows; with types 1/2 and `workItem` 5 both do.
 */
export const levelRows = [
  row('二级类型', 'workItemName', hasSecondLevel),
  row('三级类型', 'workItemTypeName', hasThirdLevel),
]
export const repairType = row('整治类型', 'repairTypeStr')
export const repairRows = [repairType, row('风险等级', 'safetyriskTypeStr')]
/**
 * The risk level is left to the caller, which can pass a picker or a row to read.
 */
export const repairFields = (riskLevel: Field<SignIn>) => [
  row('项目类型', 'constructionTypeStr'),
  buildType,
  repairType,
  riskLevel,
]
export const modeRow = row('打卡方式', 'workModeName')

export const contentRow = longRow('施工具体内容', 'workContent', isEntry)
export const contentField = (hint = '施工具体内容') =>
  longText<SignIn>('施工具体内容', 'workContent', { when: isEntry, hint, limit: 10000 })

export const legend = (words: string): Field<SignIn> => own(LegendField, words, undefined, { apart: true })

export const legends = {
  construction: legend(
    '说明：1.”√“表示必须录制上传； “*”表示如涉及关键部位、关键工序、危险性较大作业场景时，必须录制上传；  "#"表示如涉及或依照相关要求应当满足的，必须录制上传。\n' +
      '2.若“现场监理到位检查、专职安全员到位检查、特种作业人员持证上岗”通过在线APP完成“人脸识别”的，则不再上传相应视频。否则，使用离线版APP无法使用“人脸识别”功能时，则仍需上传相应视频。',
  ),
  maintenance: legend('说明：√需录制视频   ※关键部位（工序）需录制视频   #如涉及需录制视频'),
  maintenanceRead: legend('说明：√需录制视频;  ※关键部位（工序）需录制视频;  #如涉及需录制视频'),
  base: legend(
    '说明：“√” 表示必须录制上传；"#" 表示如涉及或依照相关要求应当满足的，必须录制上传；"+" 表示如现场是离线打卡，依照相关要求人员应上站的，必须录制上传。',
  ),
}

/**
 * Both rows of the signature hang on the review time, so a manager's name alone shows nothing.
 */
const isDated = ({ sgxmjlAuditTime }: SignIn) => sgxmjlAuditTime
export const reviewer = row('审核人', 'dailySgxmjlName', isDated)
export const reviewTime = row('审核时间', 'sgxmjlAuditTime', isDated)

/** What the construction project manager has said, once there is something. */
export const reviewRows = (label = '审核意见', signature = [reviewer, reviewTime]) =>
  only(({ sgxmjlAuditContent }) => sgxmjlAuditContent, [longRow(label, 'sgxmjlAuditContent'), ...signature])

/**
 * Zero is the good verdict and one the bad, which is why `hasFailed` compares with 1.
 */
export const verdicts = answers(['0', '合格'], ['1', '不合格'])

/** Where a sign-in keeps the audits of the two companies. */
export const city = {
  name: '市',
  verdict: 'isCityexamine',
  opinion: 'cityExamine',
  by: 'cityexamineAuditName',
  at: 'cityexamineAuditTime',
} as const
export const province = {
  name: '省',
  verdict: 'isProexamine',
  opinion: 'proExamine',
  by: 'proexamineAuditName',
  at: 'proexamineAuditTime',
} as const
/**
 * `as const` keeps the field names literal, so that `signIn[company.verdict]` is typed as that
 * field and a misspelt name doesn't compile.
 */
export type Company = typeof city | typeof province

export const hasFailed = (company: Company) => (signIn: SignIn) => same(signIn[company.verdict], 1)

/** The result of an audit, once it has one; the reasons stand below the verdict. */
export function auditRows(
  { name, verdict, opinion }: Company,
  { reasons = [], signature = [] }: Partial<Record<'reasons' | 'signature', Field<SignIn>[]>> = {},
) {
  // This condition is joined to the one that a row already has: a signature row needs the verdict
  // and its own value.
  return only(
    (signIn) => isChosen(signIn[verdict]),
    [
      choice(`${name}公司审核是否合格`, verdict, verdicts, { editable: () => false }),
      ...reasons,
      longRow(`${name}公司审核意见`, opinion),
      ...signature,
    ],
  )
}

/**
 * Each row depends on its own value, so a name without a time still shows the name.
 */
export const signatureOf = ({ name, by, at }: Company) => [
  row(`${name}审核人`, by, (signIn) => signIn[by]),
  row(`${name}审核时间`, at, (signIn) => signIn[at]),
]
