/*
 * Runs the three lists of checks over small records and compares the first problem told, or its
 * absence. The records go through `readItems` as real ones do, so the checks see a parsed
 * checklist and not a hand-made one. Damaged and absent items are tried apart from the table.
 */
import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import { appealed, finished, judged } from './checks'
import { readItems, withItemsEntered, type FlightItem, type FlightRecord } from './record'

const named = { flightTypeName: '安全', checkName: '登高', checkLevelName: 'A类', checkContent: '系安全带' }
const passed = { checkResult: '合格' }
const failed = { checkResult: '不合格' }
const proven = { ...failed, rectifyImgBeore: 'a.jpg', rectifyImgBeoreRemark: '未系' }
/**
 * The description is a single blank on purpose: it counts as filled in, as the passing appeal
 * below shows.
 */
const appeal = { explainPhoto: 'b.jpg', explainRemark: ' ' }

/**
 * A list gets the common names, which an item may override; a text is taken as it is, so that
 * broken JSON can be tried.
 */
function recordOf(items: FlightItem[] | string): FlightRecord {
  const checkResultJson =
    typeof items === 'string' ? items : JSON.stringify(items.map((item) => ({ ...named, ...item })))
  const record = { id: '1', status: 1, statusName: '', checkResultJson }
  readItems(record)
  return record
}

const unproven = '当前1、安全_登高_A类(系安全带)检查不合格，请上传相关照片及描述'
const noAppeal = '请至少完成一条检查项的申述资料填写！'

// Problems come item by item: with an unproven first item and an unjudged second, the first is
// told. The number in a text is the item's place counted from 1. An appeal on a passed or unjudged
// item doesn't count, which leaves the case with three items without any.
test.each([
  [finished, [], undefined],
  [finished, [passed, proven], undefined],
  [finished, [passed, {}], '请选择2、安全_登高_A类(系安全带)检查结果'],
  [finished, [{ ...proven, rectifyImgBeore: '' }, {}], unproven],
  [finished, [{ ...proven, rectifyImgBeoreRemark: '' }], unproven],
  [judged, [passed, failed], undefined],
  [judged, [failed, {}], '请选择2、安全_登高_A类_(系安全带)检查项结果'],
  [appealed, [failed, { ...failed, ...appeal }], undefined],
  [appealed, [failed, { ...passed, ...appeal }, appeal], noAppeal],
  [appealed, [{ ...failed, explainPhoto: 'b.jpg' }], '安全登高A类(系安全带)已选择申述照片，请填写申述描述'],
  [appealed, [{ ...failed, explainRemark: '有误' }], '安全登高A类(系安全带)已填写申述描述，请选择申述照片'],
])('case %#: the first problem of the items is told', (checks, items, text) => {
  expect(firstProblem(recordOf(items), checks)?.text).toBe(text)
})

test('items that are damaged or never came let nothing pass, and are not written over', () => {
  const record = recordOf('[{"checkName":')
  for (const checks of [finished, judged, appealed]) {
    expect(firstProblem(record, checks)?.text).toMatch('已损坏')
    expect(firstProblem(recordOf(''), checks)?.text).toMatch('尚未加载')
  }
  // Writing back a checklist that couldn't be read has to return the original text, or saving
  // would wipe the items.
  expect(withItemsEntered(record).checkResultJson).toBe('[{"checkName":')
})
