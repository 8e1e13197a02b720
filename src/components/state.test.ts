/*
 * Holds the platform's wordings against the tone and the verdict that are read from them.
 */
import { expect, test } from 'vitest'
import { isFailure, toneOfWords } from './state'

test.each([
  ['waiting', '待作业 紧急作业待作业 取消审核中 申述中 未完成 已打卡，待提交审核 草稿'],
  ['running', '作业流程中'],
  ['refused', '审核未通过 紧急作业未通过 已驳回 已超时'],
  ['finished', '审核已通过 取消已审核 已取消 已认可'],
])('%s: %s', (tone, all) => {
  // Equal sets mean that no wording in the row has another tone.
  expect(new Set(all.split(' ').map((words) => toneOfWords(words)))).toEqual(new Set([tone]))
})

// A bare 是 or 否 is judged by its question. Longer answers fail only where the verdict ends them
// after at most four characters.
test.each([
  ['检查结果', '不合格', true],
  ['状态', '审核不通过', true],
  ['人证是否相符', '否', true],
  ['是否存在问题', '是', true],
  ['或者意外险', '否', true],
  ['购买意外保险', '否', false],
  ['检查结果', '不涉及', false],
  ['检查描述', '经复查未发现不合格', false],
  ['检查描述', '不合格项已整改', false],
  ['是否存在问题', '否', false],
  ['是否简单改造', '否', false],
])('%s: %s', (question, answer, fails) => {
  expect(isFailure(answer, question)).toBe(fails)
})
