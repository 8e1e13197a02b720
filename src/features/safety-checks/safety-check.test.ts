/*
 * Follows one form through a series of taps, then checks which unfinished item groups hold a
 * submission back.
 */
import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import { checks, type Group } from './item-groups'
import { pickerChange2, projectStateOf, ruleChange } from './safety-check'

test('ticks and values make the state of a project', () => {
  const form = { ticked: ['甲'], values: {}, check3: '' }
  const state = () => [
    projectStateOf(
      form,
      [...'甲乙丙'].map((dictValue) => ({ dictValue })),
    ),
    form.check3,
  ]
  // Picking a value also ticks 丙 but leaves check3 alone, hence the empty text.
  pickerChange2(form, '丙', '涉及')
  expect(state()).toEqual(['甲@丙、涉及', ''])
  // 丙 holds a value, so this tap clears it instead of storing 不涉及.
  pickerChange2(form, '丙', '不涉及')
  ruleChange(form, '乙')
  expect(state()).toEqual(['甲@乙@丙', '甲,丙,乙'])
  pickerChange2(form, '丙', '不涉及')
  // Unticked, 丙 stays in the state through its value.
  ruleChange(form, '丙')
  ruleChange(form, '甲')
  expect(state()).toEqual(['乙@丙、不涉及', '乙'])
  expect(projectStateOf(form, [])).toBe('乙@丙、不涉及')
})

const group = (...results: (string | undefined)[]): Group => ({
  items: results.map((checkResult) => ({ id: '', checkResult })),
  skipped: false,
})
const skipped = { ...group(''), skipped: true }

// Groups stand in the order of `groupKinds`. In the last row 不合格 counts as checked, one answer
// satisfies the second group, and an empty third group passes.
test.each([
  [[group('合格'), undefined, skipped], '尚未加载'],
  [[group('合格', '未检查'), group(''), group('')], '主控项必须全部检查'],
  [[group(), group(undefined), group('')], '至少检查一项非主控项'],
  [[group('不涉及'), skipped, group('未检查')], '至少检查一项日常管理项'],
  [[group('不合格'), group('', '合格'), group()], undefined],
])('what holds a submission back (%#)', (groups, text) => {
  expect(firstProblem(groups, checks)?.text).toEqual(text && expect.stringContaining(text))
})
