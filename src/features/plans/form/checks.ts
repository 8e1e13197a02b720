import { check, needing, rule, type Check } from '@/common/checks'
import { isValidateMobile } from '@/common/util'
import { now } from '@/platform/clock'
import { inFirePeriod, type Condition } from '../conditions'
import type { Plan } from '../plan'
import { deadlineProblem, warningProblem } from '../rules'
import type { Entry } from './fields'

export const mobile = (text: string): Check<Plan> =>
  check(({ telephone }) => !isValidateMobile(telephone ?? ''), text, { at: 'telephone' })

/** The platform may know a unit without a name. */
export const unitKnown: Check<Plan> = needing(
  ['workerCompanyName'],
  check(({ workerCompany }) => !workerCompany, '请选择施工单位', { at: 'workerCompanyName' }),
)

/** An answer that this form can't take: such a plan needs documents, and those are filed at a desk. */
const deskOnly = (name: Entry, text: string, when: Condition = () => true): Check<Plan> =>
  check((plan) => when(plan) && plan[name] === '2', text, { at: name, dialog: true })

export const deadline = rule<Plan>(
  (plan) => inFirePeriod(plan) && deadlineProblem(plan.workDateTime ?? '', now()),
  { at: 'workDateTime', dialog: true },
)

export const warning = rule(warningProblem, { at: 'warningLevel', dialog: true })

export const noScheme = deskOnly(
  'isNeedScheme',
  '该作业计划涉及上传施工方案，请使用PC端进行计划填报！否则请勾选不涉及施工方案上传！',
)

const reportText = '该作业计划涉及上传割接申请报告，请使用PC端进行计划填报！否则请勾选否！'
export const noReport = (name: Entry, when: Condition) => deskOnly(name, reportText, when)
