/*
 * Derives the form, its required checks and the read-only result from one checklist, so the three
 * stay aligned. They share `questions` and the items, and an item's id forms its keys: the answers
 * for id A1 are written to `checkA1` and `remarkA1`, checked there and shown from there.
 */
import { answers, choice, date, given, heading, longText, type Field } from '@/blocks/forms/fields'
import { needed, type Check } from '@/common/checks'
import type { ChecklistRecord } from './acceptance'
import type { Checklist, Item } from './checklists'

type Fields = Field<ChecklistRecord>[]

/**
 * The order here is the order on the page and of the checks. `as const` keeps the names literal,
 * which lets `${name}Name` pass as a key of the record.
 */
const questions = [
  ['是否频繁整改', 'frequentlyReform'],
  ['PMS工作量是否一致', 'pmsWorkFit'],
  ['现场采购物资是否一致', 'senseDeviceFit'],
  ['是否接入监控', 'monitorFit'],
] as const

/**
 * The second of five items is headed with "（2/5）". For the result, `inResult` may replace parts of
 * the item beforehand, while the answer keys still use the original id.
 */
const about = ({ discipline, number, of, content, standard }: Item): Fields => [
  heading(`整治专业 ${discipline}（${number}/${of}）`),
  given('内容', () => content, { below: true }),
  given('验收标准', () => standard, { below: true }),
]

/** The checklist as it is filled in. */
export const askedFields = ({ items }: Checklist): Fields => [
  date('检查日期', 'checkDate', { hint: '请选择检查日期', from: '2019-07-01', until: '3000-09-01' }),
  longText('整治专项', 'reformContent', { hint: '整治专项' }),
  longText('检查情况', 'checkResult', { hint: '检查情况' }),
  ...questions.map(([label, name]) =>
    choice<ChecklistRecord>(label, name, answers(['1', '否'], ['2', '是']), { clearable: true }),
  ),
  longText('设备告警记录核查告警原因', 'deviceWarnningReason', { hint: '设备告警记录核查告警原因' }),
  ...items.flatMap((item): Fields => [
    ...about(item),
    longText('验收结果', `check${item.id}`, { hint: '请输入验收结果', lines: 1 }),
    longText('内容备注', `remark${item.id}`, { hint: '请输入内容备注', lines: 1 }),
  ]),
]

/**
 * Everything that `askedFields` asks is required. Two items give 3 + 4 + 1 + 4 = 12 checks, so a
 * new field there needs its check here.
 */
export const checksOf = ({ items, missing }: Checklist): Check<ChecklistRecord>[] => [
  needed('checkDate', '请选择检查日期'),
  needed('reformContent', '请填写整治专项'),
  needed('checkResult', '请填写检查情况'),
  ...questions.map(([label, name]) => needed<ChecklistRecord>(name, `请选择${label}`)),
  needed('deviceWarnningReason', '请输入设备告警记录核查告警原因'),
  ...items.flatMap((item): Check<ChecklistRecord>[] => [
    needed(`check${item.id}`, `请输入${missing(item, '验收结果')}`),
    needed(`remark${item.id}`, `请输入${missing(item, '内容备注')}`),
  ]),
]

const line = (label: string, name: keyof ChecklistRecord, below = false) =>
  given<ChecklistRecord>(label, name, { below })

/** The checklist as the page of the meeting shows it. */
export const resultFields = ({ items, inResult }: Checklist): Fields => [
  line('检查日期', 'checkDate'),
  line('整治专项', 'reformContent', true),
  line('检查情况', 'checkResult', true),
  ...questions.map(([label, name]) => line(label, `${name}Name`)),
  line('当前设备告警', 'deviceWarnningReason', true),
  ...items.flatMap((item) => [
    ...about({ ...item, ...inResult?.(item) }),
    line('验收结果', `check${item.id}`, true),
    line('内容备注', `remark${item.id}`, true),
  ]),
]
