import {
  answers,
  checkItems,
  choice,
  given,
  heading,
  longText,
  photos,
  type Field,
} from '@/blocks/forms/fields'
import { participants } from '@/blocks/meetings/fields'
import { needed, type Check } from '@/common/checks'
import { same } from '@/common/util'
import { faceRows } from '@/features/faces/fields'
import { isEntry, isExit, itemsOf, type ForestCheck, type ForestItem } from './check'
import type { ForestLine } from './lines'

type Fields = Field<ForestCheck>[]

const header: Fields = [
  given('项目名称：', 'projectName'),
  given('计划日期：', 'workDateTime'),
  given('会议类型：', 'workTypeName'),
]

const faces = (line: ForestLine): Fields => (line.withFaces ? [faceRows(({ faces }) => faces)] : [])

const checklist = (line: ForestLine): Fields => [
  heading('检查内容'),
  ...faces(line),
  checkItems<ForestCheck, ForestItem>(itemsOf, {
    caption: ({ hideTableName }, number) => `${number}.${hideTableName}`,
    requirement: ({ remark }) => remark && `(${remark})`,
    fields: [choice('检查结果', 'hideRadio', answers('合格', '不合格', '不涉及'))],
  }),
]

const opinion: Field<ForestCheck> = given('会议意见', 'vidoeOption', {
  below: true,
  when: ({ vidoeOption }) => vidoeOption,
})

const noOrYes = answers(['1', '否'], ['2', '是'])
const decision: Fields = [
  choice('是否同意进场：', 'agreeEnter', noOrYes, { when: isEntry, clearable: true }),
  choice('是否同意离场：', 'agreeEnter', noOrYes, { when: isExit, clearable: true }),
]

export const startFields = (line: ForestLine): Fields => [
  ...header,
  ...faces(line),
  participants(undefined, { agreeing: true }),
  longText(`${line.content}：`, 'remarks', { hint: `请输入${line.content}`, lines: 4 }),
]

export const startChecks = (line: ForestLine): Check<ForestCheck>[] => [
  needed('joinUsers', '请选择参会人员！'),
  needed('remarks', `请填写${line.content}`),
]

/** The check as its page shows it once the meeting has started. */
export const resultFields = (line: ForestLine): Fields => [
  ...header,
  ...checklist(line),
  opinion,
  ...decision,
  participants(),
  given(`${line.content}：`, 'remarks', { below: true }),
]

export const roomFields = (line: ForestLine): Fields => [
  given(line.projectLabel, 'projectName'),
  ...checklist(line),
  given('参会人员:', 'joinUsersName'),
  given(`${line.content}:`, 'remarks', { below: true }),
  opinion,
  ...decision,
]

const entryGroups = [
  ['安全技术交底', 'safetyPath', '请补传安全技术交底图片资料!'],
  ['个人安全防护措施', 'personalPath', '请补传个人安全防护措施!'],
  ['消防器材', 'firePreparPath', '请补传消防器材资料!'],
  ['专职安全员到职情况', 'safetyOfficer', '请补传专职安全员到职情况'],
] as const

export const photoFields = (line: ForestLine): Fields => [
  ...entryGroups.map(([label, name]) => photos<ForestCheck>(label, name, { when: isEntry })),
  photos('人脸认证相关照片', 'facePath', { media: { limit: 30 }, when: () => line.withFaces }),
]

export const photoChecks = (line: ForestLine): Check<ForestCheck>[] => {
  const isRunning = ({ status }: ForestCheck) => same(status, 1)
  return [
    ...entryGroups.map(([, name, text]) =>
      needed<ForestCheck>(name, text, (it) => isRunning(it) && isEntry(it)),
    ),
    needed('facePath', '请补传人脸认证相关照片！', (record) => isRunning(record) && line.withFaces),
  ]
}
