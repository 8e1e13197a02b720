import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import { getToday } from '@/common/dates'
import { agreed, agreementHolds, answered, itemsOf, prepare, type ForestCheck } from './check'
import { photoChecks } from './fields'
import { construction, maintenance } from './lines'
import { tapOnCheck, type ForestRow } from './list'

/** A check whose items all passed, but for those named by their numbers. */
function checked(record: ForestCheck, others: Record<number, string> = {}): ForestCheck {
  prepare(record)
  itemsOf(record).forEach((item, place) => (item.hideRadio = others[place + 1] ?? '合格'))
  return record
}

test.each<[ForestCheck, Record<number, string>, string | undefined]>([
  [{ workType: '1' }, { 2: '', 3: '不合格', 5: '' }, '请选择消防器材检查项'],
  [{ workType: '1', checkResultJson: '[]' }, { 4: '不合格' }, '请选择是否同意进场'],
  [
    { workType: '1', agreeEnter: '2' },
    { 4: '不合格' },
    '当前人工挖孔桩作业安全措施检查项不合格,不能同意进场！',
  ],
  [{ workType: '1', agreeEnter: '1' }, { 4: '不合格' }, undefined],
  [{ workType: '1', agreeEnter: '2' }, { 4: '不涉及' }, undefined],
  [{ workType: '2', agreeEnter: '-1' }, {}, '请选择是否同意离场'],
  [{ workType: '2', agreeEnter: '2' }, { 1: '不合格' }, '当前周围环境检查项不合格,不能同意离场！'],
  [{ workType: '2', checkResultJson: '[{"hideTableName":"余火"}]' }, { 1: '' }, '请选择余火检查项'],
  [{ workType: '2', agreeEnter: '2', checkResultJson: '[{' }, {}, '检查项数据已损坏，无法提交，请联系管理员'],
  [{ workType: '3', agreeEnter: '2' }, {}, '无法确定是进场还是离场核查，无法提交，请联系管理员'],
])('over the video, %j with %j: %s', (record, others, text) => {
  expect(firstProblem(checked(record, others), [...answered, agreementHolds])?.text).toBe(text)
})

const running = { workType: '1', status: '1', agreeEnter: '2' }
const groups = { safetyPath: 'a', personalPath: 'b', firePreparPath: 'c', safetyOfficer: 'd' }

test.each([
  [construction, { agreeEnter: '' }, '请进入会议填写表单内容，选择意见同意不同意进场或者离场后关闭会议。'],
  [construction, { agreeEnter: '1' }, '请进入会议填写表单内容，选择意见同意进场或者离场后关闭会议。'],
  [construction, { checkResultJson: '{}' }, '检查项数据已损坏，无法提交，请联系管理员'],
  [construction, { safetyPath: 'a', firePreparPath: 'c' }, '请补传个人安全防护措施!'],
  [construction, groups, '请补传人脸认证相关照片！'],
  [construction, { workType: '2' }, '请补传人脸认证相关照片！'],
  [construction, { status: '3' }, undefined],
  [maintenance, groups, undefined],
  [maintenance, { workType: '2' }, undefined],
])('the close, case %#', (line, record, text) => {
  expect(firstProblem(checked({ ...running, ...record }), [...agreed, ...photoChecks(line)])?.text).toBe(text)
})

test.each([
  [construction, { checkMethods: '2' }, false, { notice: expect.stringContaining('PC端') }],
  [construction, {}, false, { tell: expect.stringContaining('尚未开始') }],
  [construction, { workDateTime: '2020-01-02' }, true, { notice: expect.stringContaining('(2020-01-02)') }],
  [construction, { faceResults: '3' }, true, { run: expect.any(Function) }],
  [construction, { faceResults: 2 }, true, { open: construction.page }],
  [construction, { faceType: '1' }, true, { open: construction.page }],
  [maintenance, { workDateTime: `${getToday()} 00:00:00` }, true, { open: maintenance.page }],
  [maintenance, {}, true, { open: maintenance.page }],
  [maintenance, { status: '1' }, false, 'enter'],
  [maintenance, { status: '1', checkMethods: '2' }, true, { open: maintenance.page }],
  [maintenance, { status: '2' }, false, { open: maintenance.page }],
])('a tap in the list, case %#', (line, row, isCreator, tap) => {
  const meeting = { status: '0', workDateTime: getToday(), ...row } as ForestRow
  expect(tapOnCheck(line, meeting, isCreator)).toEqual(tap)
})
