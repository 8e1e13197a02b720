import { expect, test } from 'vitest'
import { firstProblem, type Check } from '@/common/checks'
import { closeChecks, onSiteChecks, roomChecks } from './checks'
import { completed, unpack, type Handover } from './handover'

function handover(
  checkResultJson = '[{"acceptCategoryName":"塔桅","resourceClass":"塔身","hideTableName":"垂直度"}]',
) {
  const record = { checkResultJson } as Handover
  unpack(record)
  return record
}

/** What somebody hears who answers each complaint with the worst answer first. */
function complaints(checks: Check<Handover>[]): string[] {
  const record = handover()
  const answers: Record<string, unknown[]> = {
    hideRadio: ['不合格'],
    mainAcceptResult: ['1', '2'],
    problems: ['2'],
    problemsList: [[{}]],
  }
  const heard: string[] = []
  for (let problem; (problem = firstProblem(record, checks));) {
    heard.push(problem.text)
    Object.assign(problem.row ?? record, { [problem.at!]: answers[problem.at!]?.shift() ?? '有' })
  }
  return [...new Set(heard)]
}

const item = '1.塔桅的塔身(垂直度)'
const evidence = ['请上传验收过程照片！', '请上传验收过程视频！']
const problems = [
  '请选择是否还有问题',
  '验收中存在问题，请至少填写一条对应问题列表详情',
  '请填写第1条问题列表的标题',
  '请填写第1条问题列表的问题描述',
  '请上传第1条问题列表的问题照片',
]

test.each<[string, Check<Handover>[], string[]]>([
  ['over the video', roomChecks, [`请选择${item}检查项结果`, '请选择验收结论']],
  [
    'at the close',
    closeChecks,
    [
      '请选择验收结论',
      '当前验收结论不通过，或者未填写，请进入会议通过验收结论',
      `请选择${item}检查项结果`,
      `请上传${item}检查不合格，请补传相关照片及描述资料`,
      ...evidence,
      ...problems,
    ],
  ],
  [
    'on site',
    onSiteChecks,
    [
      `请选择${item}检查项结果`,
      `请上传${item}检查项的不合格检查照片及描述`,
      ...evidence,
      '请选择验收结论',
      '验收结论不通过，不能提交验收资料！',
      ...problems,
    ],
  ],
])('the checks %s come in their order, and a damaged checklist passes none', (_, checks, texts) => {
  expect(complaints(checks)).toEqual(texts)
  expect(firstProblem({ ...handover('[{'), mainAcceptResult: '2' }, checks)?.text).toContain('已损坏')
})

test('"no problems" empties the rows that are sent, not those on the page', () => {
  const record = { ...handover(), problems: '1', problemsList: [{ title: '锈蚀' }] } as Handover
  expect(completed(record).evMap.problemsList).toEqual([])
  expect(record.problemsList).toHaveLength(1)
})
