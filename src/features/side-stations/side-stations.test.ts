/*
 * Tests the checks, fields and sent variables of the side-station kinds, the plan notice and the
 * maintenance record, without any page. The clock stands still, so durations and today's date are
 * fixed. Most cases spread their changes over a shared valid record, so that a complaint can come
 * only from what the case changed.
 */
import { expect, test, vi } from 'vitest'
import { valueFor } from '@/blocks/forms/field'
import { firstProblem, type Check } from '@/common/checks'
import { foundation } from './foundation'
import {
  prepareStand,
  standChecks,
  takeProject,
  writtenStand,
  type MainSuperStand,
} from './maintenance/main-super-stand'
import { confirmNotice, proposeDay, type PlanNotice } from './plan-notice'
import { begun, duration, type StandReport } from './stand-report'
import { supervision } from './supervision'

// Without a zone the time is local, as are the start times below, so the results don't depend on
// where the tests run.
vi.mock('@/platform/clock', () => ({ now: () => new Date('2026-05-01T00:29:59') }))

/** What the checks complain of, one after the other, while each is given what it asks for. */
function complaints<R extends object>(record: R, checks: Check<R>[] = []): string[] {
  // Each round fills the field complained of with "1" in a copy and asks again, which yields the
  // complaints in the order of the checks. It ends only if "1" satisfies every check that is met
  // on the way.
  const problem = firstProblem(record, checks)
  return problem
    ? [`${problem.at} ${problem.text}`, ...complaints({ ...record, [problem.at!]: '1' }, checks)]
    : []
}

/**
 * Starts on the evening before the fixed clock, so the duration runs across midnight.
 */
const running: StandReport = {
  projectId: '7',
  project: { id: '7', name: '白沙', superChief: '9' },
  status: '1',
  standDesc: '浇筑',
  starttime: '2026-04-30 22:30:00',
  timing: { since: new Date('2026-04-30T22:30:00').getTime(), latitude: 26, longitude: 104, outdis: 1 },
}

// The type comes as a number or as text and must work as both. Type 9 has no needs of its own,
// which leaves the description alone.
test.each([
  ['2', ['northImg 请上传施工现场交底视频', 'disclosure 请至少上传一张现场交底文档资料']],
  [3, ['northImg 请至少上传一张塔身(现场交底文档资料)']],
  ['4', ['northImg 请至少上传一张验收照片', 'eastImg 请上传现场验收视频']],
  ['5', ['northImg 请至少上传改造完工后照片']],
  ['9', []],
])('what stand type %s needs', (standType, needs) => {
  const report: StandReport = { ...running, standType, standDesc: '' }
  expect(complaints(report, supervision.step(report)?.checks)).toEqual([
    'standDesc 请填写旁站的关键部分、关键工序施工情况',
    ...needs,
  ])
})

test('a supervision that has left its first step takes what it needs and lacks, and nothing else', () => {
  // Type 4 needs northImg and eastImg. The first is there already and stays locked; the second is
  // missing and opens, though the status is past 1.
  const report: StandReport = { ...running, status: 2, standType: 4, northImg: 'a' }
  supervision.prepare?.(report)
  const editable = supervision
    .fields(report, duration)
    .flatMap(({ name, editable }) => (name?.endsWith('Img') ? [[name, valueFor(editable, report)]] : []))
  expect(editable).toEqual([
    ['northImg', false],
    ['eastImg', true],
  ])
})

const opinion = 'comment 请填写批复意见'

// The status is given as number and as text here too. Without surveyFlag a review needs the
// opinion only.
test.each<[Partial<StandReport>, string[]]>([
  [
    { status: 1 },
    [
      'northImg 请至少上传一张主要受力构配件规格、型号照片',
      'eastImg 请至少上传一个基础浇筑过程视频',
      'southImg 请至少上传一张地基基础土质照片',
    ],
  ],
  [{ status: 2, surveyFlag: false }, [opinion]],
  [
    { status: '2', surveyFlag: true },
    ['agreeFlag 请选择地勘报告是否相符', 'remark 请填写地勘描述内容', 'deal 请填写地勘处理回复', opinion],
  ],
])('what a foundation needs at %o', (state, needs) => {
  const report = { ...running, ...state }
  expect(complaints(report, foundation.step(report)?.checks)).toEqual(needs)
})

test('a report goes only with a start that lies before its end, and a foundation only to a chief', () => {
  // Holds enough for both kinds, so each state below breaks one thing at a time.
  const whole = { ...running, standType: '5', northImg: 'a', eastImg: 'b', southImg: 'c' }
  for (const kind of [foundation, supervision]) {
    const checks = [begun(() => {}), ...kind.step(whole)!.checks!]
    const problem = (state: object) => firstProblem({ ...whole, ...state }, checks)?.text
    expect(problem({})).toBeUndefined()
    expect(problem({ timing: undefined, outdis: 1 })).toContain('位置校验未完成')
    expect(problem({ timing: { ...running.timing, isOver: true } })).toContain('位置校验未完成')
    // This start is one second after the fixed clock.
    expect(problem({ starttime: '2026-05-01 00:30:00' })).toBe('旁站记录时间异常,无法提交')
    // Only a foundation goes on to a chief, so only there does a lost project stop the report.
    expect(problem({ project: null })).toBe(kind === foundation ? '缺少下一步处理人，无法提交' : undefined)
  }
})

// The timing is over, which the test above sees refused, but refusedAt lets the report pass. Its
// position, 25 and 103, is sent in place of the 26 and 104 of the timing, and the empty start
// gives a duration of 0.
test('what the platform won’t measure goes back as it came, and without a clock', () => {
  const refusedAt = { latitude: 25, longitude: 103 }
  const timing = { ...running.timing!, isOver: true }
  const report = { ...running, starttime: '', standType: '5', outdis: '2', deviate: 7, refusedAt, timing }
  expect(firstProblem(report, [begun(() => {})])).toBeUndefined()
  expect(supervision.step(report)?.send?.(report).variables).toMatchObject({
    ...refusedAt,
    ...{ starttime: '', standTime: 0, outdis: '2', deviate: 7 },
  })
})

// From 22:30:00 to 00:29:59 are 119 minutes and 59 seconds, so 119 shows that the rest is dropped,
// not rounded.
test('a mast’s report counts whole minutes, and sends the groups that it may leave out empty', () => {
  const report = { ...running, standType: '3', northImg: 'a', westImg: 'as it came' }
  expect(supervision.step(report)?.send?.(report).variables).toMatchObject({
    standTime: 119,
    eastImg: '',
    southImg: '',
    westImg: 'as it came',
  })
})

const outOfWindow = '请选择计划旁站时间调整不能小于原时间或者大于原时间5天，请重新选择计划旁站时间'

// From May 29 the day may move by 0 to 5 days: June 3 is the fifth and passes, June 4 is the
// sixth, and May 28 lies before. Only status 2 is measured, so July 1 passes at 1 and 3. At status
// 1 the route is asked for before the phone, and the phone's form is checked last.
test.each<[Partial<PlanNotice>, string?]>([
  [{}],
  [{ palnTime: '2026-06-03' }],
  [{ palnTime: '2026-06-04' }, outOfWindow],
  [{ palnTime: '2026-05-28' }, outOfWindow],
  [{ status: 3, palnTime: '2026-07-01' }],
  [{ supervision: '' }, '缺少下一步处理人，无法提交'],
  [{ status: 1, supervisionTel: '1' }, '请填写到站详细路线'],
  [{ status: 1, route: '村北' }, '请填写施工现场联系电话'],
  [{ status: 1, route: '村北', supervisionTel: '12800138000' }, '施工现场联系电话不正确！'],
  [{ status: 1, route: '村北', supervisionTel: '13800138000', palnTime: '2026-07-01' }],
])('a notice for May 29 with %o', (entered, problem = undefined) => {
  const notice = { status: '2', supervision: '9', palnTime: '2026-05-29' } as PlanNotice
  // The notice has a day, so this keeps it and stores it as oldPlanTime. The changes are spread in
  // afterwards, or the move would be measured from the new day.
  proposeDay(48)(notice)
  expect(firstProblem({ ...notice, ...entered }, confirmNotice.checks!)?.text).toBe(problem)
})

test('maintenance without a side-station needs nothing more, and keeps the photos that it came with', () => {
  const stand: MainSuperStand = { id: '1', status: 1, projectId: '7', imgPath: 'old.jpg' }
  // Notes old.jpg as the photo that the record came with, before the new one is added below.
  prepareStand(stand)
  expect(firstProblem(stand, standChecks)?.text).toBe('请选择是否涉及旁站')
  Object.assign(stand, { isSuper: '1', imgPath: 'old.jpg,new.jpg' })
  expect(firstProblem(stand, standChecks)).toBeUndefined()
  // The added photo is dropped, and the app's own arrivedImgPath isn't sent.
  expect(writtenStand(stand)).toEqual({
    id: '1',
    status: 2,
    projectId: '7',
    isSuper: '1',
    imgPath: 'old.jpg',
    supervisionDate: '2026-05-01',
  })
})

test('another project leaves nothing of the former one in a maintenance record', () => {
  const stand: MainSuperStand = { id: '1', status: 1, projectId: '7', constId: '3', superUser: '4' }
  // The same project again keeps the construction unit, while the empty address is filled from the
  // project.
  takeProject(stand, { id: '7', name: '白沙', address: '村北' })
  expect(stand.constId).toBe('3')
  takeProject(stand, { id: '8', name: '东岭', cityName: '101', cityNameStr: '云汀市' })
  // The new project has no address or site supervisor, so both must end up empty instead of
  // keeping the old values. The project's cityName holds the id and cityNameStr the name.
  expect(stand).toMatchObject({ constId: '', address: '', superUser: '', cityId: '101', cityName: '云汀市' })
})
