import { expect, test } from 'vitest'
import { isFailure, toneOfWords } from './state'

test.each([
  ['waiting', '待作业 紧急作业待作业 取消审核中 申述中 未完成 已打卡，待提交审核 草稿'],
  ['running', '作业流程中'],
  ['refused', '审核未通过 紧急作业未通过 已驳回 已超时'],
  ['finished', '审核已通过 取消已审核 已取消 已认可'],
])('%s: %s', (tone, all) => {
  expect(new Set(all.split(' ').map((words) => toneOfWords(words)))).toEqual(new Set([tone]))
})

test('a failure is a verdict, not every text with such a word', () => {
  const texts = ['不合格', '审核不通过', '不相符', '合格', '不涉及', '经复查未发现不合格', '不合格项已整改']
  expect(texts.filter(isFailure)).toEqual(['不合格', '审核不通过', '不相符'])
})
