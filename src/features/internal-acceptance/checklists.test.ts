/*
 * Checks the order and wording of what the checklists ask for by filling in an empty record one
 * complaint at a time. Each row names a sub-item, and the test compares its number of answers, a
 * few positions in their order and the endings of selected messages.
 */
import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import type { ChecklistRecord } from './acceptance'
import { checksOf } from './checklist-fields'
import { checklists } from './checklists'

/** Every complaint that somebody hears who starts with nothing and answers one field at a time. */
function complaints(innerType: number): Record<string, string> {
  const checks = checksOf(checklists[innerType]!)
  const heard: Record<string, string> = {}
  // The complaint's own text is stored as the field's value, so that check passes on the next
  // round and the following one is reached. The loop ends once no problem is left.
  for (let problem; (problem = firstProblem(heard as ChecklistRecord, checks));)
    heard[problem.at!] = problem.text
  return heard
}

test.each<[number, number, string, Record<string, string>]>([
  [
    1,
    38,
    'remarkF1',
    { checkA1: '请输入塔桅杆材质的验收结果1', remarkB2: '请输入塔靴与基础顶面、法兰连接内容备注2' },
  ],
  [2, 60, 'remarkE6', { checkA1: '请输入基坑检查及验收_基础的深度、长度、宽度符合设计的要求_验收结果' }],
  [
    3,
    52,
    'remarkB6',
    {
      checkA1: '机房地面无沉降下陷或积水_验收结果',
      remarkA2: '墙面无大面积渗水水渍 的内容备注',
      checkA6: '进行负荷分摊的验收结果',
      checkA7: '无明显松动缺失_验收结果',
      remarkA7: '无明显松动缺失内容备注',
    },
  ],
  [
    4,
    40,
    'remarkB11',
    {
      checkA1: '不低于2米_验收结果',
      checkA2: '请输入变压器_变压器高、低压接线柱是否加装绝缘护套、跌落式保险是否带灭弧罩_验收结果',
    },
  ],
  [
    5,
    44,
    'remarkC6',
    {
      checkA1: '请输入开关电源_开关电源运行正常，监控模块或FSU上应无告警_无告警_验收结果',
      checkB4: '则选27._验收结果',
      checkB5: '是否等于负极电流总和_验收结果',
      remarkB6: '无单体落后电池_放电5分钟后测试电池端电压-熔丝侧电压<0.5V_内容备注',
    },
  ],
])('sub-item %i asks for %i answers up to %s, item by item', (innerType, count, last, messages) => {
  const heard = complaints(innerType)
  const names = Object.keys(heard)
  // Eight names come before checkA1, so indexes 8 to 10 hold both answers of the first item and
  // the first answer of the second.
  expect([names.length, names[0], ...names.slice(8, 11), names.at(-1)]).toEqual([
    count,
    ...['checkDate', 'checkA1', 'remarkA1', 'checkA2', last],
  ])
  for (const [name, ending] of Object.entries(messages))
    expect(heard[name].slice(-ending.length)).toBe(ending)
})
