/*
 * Runs the checks of the construction, maintenance and base lines against sample plans and
 * compares the complaints with the texts a user should read. One group starts from a nearly empty
 * plan and mends it field by field, which pins the order of the checks. The other starts from
 * complete answers and changes at most two fields, which pins single rules. Both draw on
 * `answers`, so a value changed there can move many cases at once. The time comes from `clock`,
 * which the last test moves on, so the tests count on running in the order in which they stand.
 */
import { expect, test, vi } from 'vitest'
import { firstProblem } from '@/common/checks'
import type { Entry } from '../form/fields'
import type { PlanLine } from '../line'
import type { Plan } from '../plan'
import { base } from './base'
import { construction } from './construction'
import { maintenance } from './maintenance'

/**
 * The last minute before the 13:00 limit, when a plan for the next day, 2026-05-02 in `answers`,
 * still passes.
 */
let clock = '2026-05-01T12:59'
// Vitest hoists this mock above the imports, so `now` reads `clock` at each call and not when the
// factory runs; this also lets a test move the time.
vi.mock('@/platform/clock', () => ({ now: () => new Date(clock) }))

/** Answers that every line accepts; "2" for the codes makes a line ask all that it can. */
const answers: Plan = {
  projectName: '白沙村北单管塔',
  address: '白沙村北',
  stationCode: 'CYZ000001',
  workDateTime: '2026-05-02',
  workTimes: '["08:00","18:00"]',
  isForestGrassland: '2',
  firePeriod: '2',
  firePeriodName: '是',
  fireRisk: '2',
  warningLevel: '3',
  checkMethods: '1',
  constructionType: '1',
  isSimple: '2',
  simpleType: '1',
  workType: '3',
  orvexHeight: '45',
  repairType: '3',
  safetyriskType: '2',
  repairContent: '塔桅1座',
  isCutoff: '1',
  isOltlibrary: '1',
  isAgain: '2',
  workerCompany: '1458200000000001001',
  workerManager: '1458200000000002002',
  telephone: '13800138002',
  supervisionMode: '1',
  auditCauseUser: '1458200000000003003',
  isSpecial: '1',
  isNeedScheme: '1',
  specificContents: '塔身吊装',
  constId: '1',
  specialId: '2',
  workerId: '3',
}

/** Every complaint that somebody hears who starts with an empty form and mends one field at a time. */
function complaints(line: PlanLine, given: Plan): string[] {
  // The hours come from the line's own blank: maintenance complains of its untouched 00:00 hours,
  // while construction starts with 08:00 to 18:00 and does not. Both of these blanks preset the
  // two flags, so they are emptied here; otherwise their questions would not be heard.
  const plan: Plan = { workTimes: line.form.blank.workTimes, isSpecial: '', isNeedScheme: '', ...given }
  const heard: string[] = []
  for (;;) {
    const failure = firstProblem(plan, line.form.checks)
    // An answer that fails to clear its own check would bring the same complaint for ever. The
    // limit stops at 41 complaints, and the comparison with the shorter expected list then fails.
    if (!failure || heard.length > 40) return heard
    heard.push(failure.text)
    // `answers` holds the code of the unit but not its name, so a complaint at the name is mended
    // through the code. Without this the plan would get undefined.
    const name = failure.at === 'workerCompanyName' ? 'workerCompany' : (failure.at as Entry)
    plan[name] = answers[name]
  }
}

// Construction is given three fields because none of its `needed` checks asks for them;
// maintenance asks for firePeriod itself and can start with nothing.
test.each([
  [
    'construction',
    construction,
    { buildType: '2', isForestGrassland: '2', firePeriod: '2' },
    [
      '请选择项目！',
      '请输入详细地址描述！',
      '请输入站址编码！',
      '请选择作业日期',
      '请选择是否属于防火期',
      '请选择火险区域划分等级',
      '请选择预警等级',
      '请选择防火期森林作业三方检查方式',
      '请选择项目类型',
      '请选择是否属于简单改造',
      '请选择简单改造类型',
      '请选择作业分项风险类型！',
      '请填写人工塔所设计的塔桅高度',
      '请选择施工单位',
      '请选择施工单位班组长',
      '请填写施工班组长电话',
      '请选择监理工作方式',
      '请选择现场监理',
      '请选择是否涉及现场作业人员-特种人员',
      '请选择是否需要上传施工方案',
      '请输入具体施工内容',
      '请选择所涉及的特种人员',
    ],
  ],
  [
    'maintenance',
    maintenance,
    {},
    [
      '请选择作业时间段！',
      '请选择项目！',
      '请输入详细地址描述！',
      '请选择作业日期',
      '请选择是否属于防火期',
      '请选择火险区域划分',
      '请选择预警等级',
      '请选择三方检查方式',
      '请选择维护改造整治类型',
      '请选择风险等级',
      '请输入PMS设计规模',
      '请选择施工单位',
      '请选择施工班组长',
      '请填写施工班组长电话',
      '请选择是否涉及现场作业人员-特种人员',
      '请选择是否需要断电割接',
      '请选择是否在OLT或传输节点站',
      '请选择是否需要上传施工方案',
      '请至少选择一条项目管理人员数据',
      '请选择所涉及的特种人员',
    ],
  ],
  [
    'base, a repair',
    base,
    { buildType: '3' },
    [
      '请选择项目！',
      '请输入详细地址描述！',
      '请选择作业日期',
      '请选择是否属于防火期',
      '请选择项目类型',
      '请选择维护改造作业风险类型',
      '请选择维护改造整治类型',
      '请选择维护改造整治内容',
      '请选择施工单位',
      '请选择施工班组长',
      '请填写施工班组长电话',
      '请选择是否涉及现场作业人员-特种人员',
      '请选择是否需要上传施工方案',
      '请至少选择一条现场作业人员-非特种人员数据',
      '请选择所涉及的特种人员',
    ],
  ],
])('%s: an empty plan is completed in the order of its checks', (_, line, given, texts) => {
  expect(complaints(line, given)).toEqual(texts)
})

// A case without a text must pass all checks. Values that a case leaves out still count: warning
// level "2" is refused because `answers` brings fire risk "2".
test.each<[string, PlanLine, Plan, string | undefined]>([
  ['the evening before is too late', construction, { workDateTime: '2026-05-01' }, '今天之后'],
  ['another day passes', construction, {}, undefined],
  ['red and orange stop work in the forest', construction, { warningLevel: '2' }, '中高风险区'],
  [
    'a scheme is filed at a desk',
    construction,
    { isNeedScheme: '2' },
    '使用PC端进行计划填报！否则请勾选不涉及',
  ],
  ['a number that is no mobile', construction, { telephone: '12800138002' }, '请输入正确的施工班组长电话！'],
  ['no hours are needed to be in order', maintenance, { workTimes: '["18:00","00:00"]' }, undefined],
  ['maintenance has no deadline', maintenance, { workDateTime: '2026-05-01' }, undefined],
  ['a power cut is filed at a desk', maintenance, { isCutoff: '2' }, '上传割接申请报告'],
  ['a node is filed at a desk', maintenance, { isOltlibrary: '2' }, '上传割接申请报告'],
  ['a node means nothing to other repairs', maintenance, { isOltlibrary: '2', repairType: '2' }, undefined],
  ['specialists alone are enough', maintenance, { workerId: '' }, undefined],
  ['without them others are needed', maintenance, { workerId: '', isSpecial: '2' }, '至少选择一条作业人员'],
  ['a pouring wants its answer', maintenance, { repairType: '1', isAgain: '' }, '是否涉及二次浇筑'],
  ['base has the deadline', base, { workDateTime: '2026-05-01' }, '今天之后'],
  ['base knows no warning levels', base, { warningLevel: '1' }, undefined],
])('%s', (_, line, change, text) => {
  const failure = firstProblem({ ...answers, ...change }, line.form.checks)
  if (text) expect(failure?.text).toContain(text)
  else expect(failure).toBeUndefined()
})

// On 2026-05-01 at 13:00 a plan must lie two days ahead: 2026-05-02 is one day ahead and refused,
// 2026-05-03 is two and passes.
test('from 13:00 tomorrow is too late in the fire period', () => {
  clock = '2026-05-01T13:00'
  expect(firstProblem(answers, construction.form.checks)?.text).toContain('明天之后')
  expect(firstProblem({ ...answers, workDateTime: '2026-05-03' }, construction.form.checks)).toBeUndefined()
})
