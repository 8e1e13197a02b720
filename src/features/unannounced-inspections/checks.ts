import { intact } from '@/blocks/forms/checklist'
import { check, eachRow, needed, type Check } from '@/common/checks'
import { hasFailed, itemsOf, type FlightItem, type FlightRecord } from './record'

/** The three names of an item in one text. */
const namesOf = ({ flightTypeName, checkName, checkLevelName }: FlightItem, between: string) =>
  [flightTypeName, checkName, checkLevelName].join(between)

const contentOf = ({ checkContent }: FlightItem) => `(${checkContent ?? ''})`

export const itemsIntact = intact<FlightRecord>(({ checklist }) => checklist)

/** A finished check has a verdict on every item, and proof of each that failed. */
export const finished: Check<FlightRecord>[] = [
  itemsIntact,
  eachRow(itemsOf, (item, number) => {
    const name = `${number}、${namesOf(item, '_')}${contentOf(item)}`
    const unproven = `当前${name}检查不合格，请上传相关照片及描述`
    return [
      needed('checkResult', `请选择${name}检查结果`),
      needed('rectifyImgBeore', unproven, hasFailed),
      needed('rectifyImgBeoreRemark', unproven, hasFailed),
    ]
  }),
]

/** Over the video only the verdicts are given. */
export const judged: Check<FlightRecord>[] = [
  itemsIntact,
  eachRow(itemsOf, (item, number) => [
    needed('checkResult', `请选择${number}、${namesOf(item, '_')}_${contentOf(item)}检查项结果`),
  ]),
]

const failedItems = (record: FlightRecord) => itemsOf(record).filter(hasFailed)

/** A failed item has both photos and a text of appeal or neither, and at least one has both. */
export const appealed: Check<FlightRecord>[] = [
  itemsIntact,
  eachRow(failedItems, (item) => {
    const name = namesOf(item, '') + contentOf(item)
    return [
      needed('explainRemark', `${name}已选择申述照片，请填写申述描述`, () => item.explainPhoto),
      needed('explainPhoto', `${name}已填写申述描述，请选择申述照片`, () => item.explainRemark),
    ]
  }),
  check(
    (record) => !failedItems(record).some(({ explainPhoto }) => explainPhoto),
    '请至少完成一条检查项的申述资料填写！',
  ),
]
