import { expect, test } from 'vitest'
import { firstProblem } from '@/common/checks'
import { constructionApproval, maintenanceApproval } from './approvals'
import { baseCancellation } from './cancellations'
import { constructionEmergency, maintenanceEmergency } from './emergencies'
import { actionsOf, type PlanReview, type ReviewedPlan } from './review'

test.each<[string, PlanReview, Record<string, number[]>]>([
  [
    'construction plans',
    constructionApproval,
    { '同意 不同意': [13, 14], '收阅 关闭': [15, 16], '': [1, 12, 17] },
  ],
  [
    'maintenance plans',
    maintenanceApproval,
    { '通过 不通过': [14, 15], '收阅 关闭': [16, 17], '': [13, 18] },
  ],
  ['cancellations', baseCancellation, { '同意 不同意': [4], '收阅 关闭': [2], '': [1, 3] }],
  ['construction emergencies', constructionEmergency, { '同意 不同意': [8], '收阅 关闭': [1, 9, 12] }],
  [
    'maintenance emergencies',
    maintenanceEmergency,
    { '通过 不通过': [8, 9], '收阅 关闭': [12, 13], '': [10, 11] },
  ],
])('the buttons of %s follow the status, as a number or as text', (_, review, expected) => {
  for (const [buttons, statuses] of Object.entries(expected)) {
    for (const status of [...statuses, ...statuses.map(String)]) {
      const texts = actionsOf(review, { status }).map(({ text }) => text)
      expect(texts.join(' '), `at ${status}`).toBe(buttons)
    }
  }
})

/** Every reviewer has left something: only what belongs to the present step may travel. */
const plan: ReviewedPlan = {
  createUser: '1458200000000001001',
  designWorkload: '6节',
  auditCauseThree: '监理',
  areaManagerAudit: '经理',
  auditCauseTwo: '紧急',
  cityLeaderUserAudit: '地市',
  proLeaderUserAudit: '省',
}
const constructUser = 'taskUser_1458200000000001001'
const noQuantities = { designWorkload: '', quantityDone: '', requiredDays: '' }

test.each<[number, string, PlanReview, object]>([
  [
    14,
    '不同意',
    constructionApproval,
    { comment: '经理', variables: { areaManagerAudit: '经理', constructUser, ...noQuantities } },
  ],
  [
    15,
    '不通过',
    maintenanceApproval,
    { comment: '经理', variables: { areaManagerAudit: '经理', constructUser } },
  ],
  [8, '同意', constructionEmergency, { flag: 'ok', comment: '紧急', variables: { auditCauseTwo: '紧急' } }],
  [12, '收阅', constructionEmergency, { flag: 'ok', comment: '紧急', variables: { auditCauseTwo: '紧急' } }],
  [
    8,
    '不通过',
    maintenanceEmergency,
    { comment: '地市', variables: { cityLeaderUserAudit: '地市', constructUser } },
  ],
  [
    9,
    '通过',
    maintenanceEmergency,
    { flag: 'ok', comment: '省', variables: { comment: '省', proLeaderUserAudit: '省' } },
  ],
])('at status %i, "%s" sends the opinion of that step alone', (status, button, review, sent) => {
  const action = actionsOf(review, { ...plan, status }).find(({ text }) => text === button)
  expect(action?.send?.(plan)).toStrictEqual(sent)
})

const button = (review: PlanReview, plan: object, text: string) =>
  actionsOf(review, plan).find((action) => action.text === text)!

test.each<[PlanReview, object, string, string]>([
  [
    maintenanceApproval,
    { status: 14, auditCauseThree: '可', areaManagerUser: -1 },
    '通过',
    '请选择下一步澜岫区域经理审核人',
  ],
  [
    maintenanceEmergency,
    { status: 8, cityLeaderUserAudit: '可', proLeaderUser: '-1' },
    '通过',
    '缺少下一步处理人，无法提交',
  ],
  [
    constructionApproval,
    { status: 14, areaManagerAudit: '否', createUser: -1 },
    '不同意',
    '缺少下一步处理人，无法提交',
  ],
])('-1 is nobody to pass a plan on to (%#)', (review, plan, text, problem) => {
  expect(firstProblem(plan, button(review, plan, text).checks!)?.text).toBe(problem)
})

test.each([
  [baseCancellation, 'auditCause'],
  [constructionEmergency, 'auditCauseTwo'],
])('who takes note of a decision without an opinion sends the empty text (%#)', (review, opinion) => {
  const plan = { status: 2, [opinion]: null }
  expect(button(review, plan, '收阅').send!(plan)).toEqual({
    flag: 'ok',
    comment: '',
    variables: { [opinion]: '' },
  })
})
