import { entryOf, useDictionaryLevel } from '@/blocks/dictionary'
import { answers, choice, entry } from '@/blocks/forms/fields'
import type { TaskAction } from '@/blocks/workflow/task'
import { check, needed } from '@/common/checks'
import { failureTypesId } from '@/common/settings'
import { isChosen, same } from '@/common/util'
import type { Questions } from '@/features/sign-ins/line'
import { city, hasFailed, province, type Company } from '@/features/sign-ins/rows'
import type { SignIn, SignInRecord } from '@/features/sign-ins/sign-in'
import { opinionField, readableIfPassed, verdictField, type AuditView } from './audit-view'
import { baseView, constructionView, maintenanceView } from './completion-views'

/** The task in which the city, and then the province, judges a finished sign-in. */
export interface CompletionAudit {
  title: string
  backTo?: string
  view: AuditView
  /** The step that a task of this name is. */
  useStep: (taskName: string, signIn: () => SignIn | undefined) => Step | undefined
  /** What each step sends, empty where it is the other's. */
  variables: (keyof SignInRecord)[]
}

export interface Step extends Questions {
  company: Company
}

const none: Questions = { fields: [], checks: [] }

/** A verdict and an opinion, with what is asked before and between them. */
const step = (company: Company, { first = none, reasons = none } = {}): Step => ({
  company,
  fields: [...first.fields, verdictField(company), ...reasons.fields, opinionField(company)],
  checks: [
    ...first.checks,
    needed(company.verdict, '请选择合格不合格'),
    readableIfPassed(company),
    ...reasons.checks,
    needed(company.opinion, '请填写审核意见'),
  ],
})

const cityStep = '地市安全主管审核'
const provinceStep = '省质检中心人员审核'
const failed = hasFailed(province)
const isOffline = ({ workMode }: SignIn) => same(workMode, 2)

const offlineReport: Questions = {
  fields: [
    choice('现场是否报备离线打卡:', 'offlineClock', answers(['1', '是'], ['2', '否']), { when: isOffline }),
  ],
  checks: [needed('offlineClock', '请选择现场是否报备离线打卡', isOffline)],
}

/** The type of a failure, and the causes that stand under that type. */
function useFailureReasons(signIn: () => SignIn | undefined): Questions {
  const types = useDictionaryLevel('pro_audit_type', failureTypesId)
  const causes = useDictionaryLevel('pro_audit_type', () => entryOf(types.value, signIn()?.proAuditType)?.id)
  return {
    fields: [
      entry('不合格类型', 'proAuditType', () => types.value, {
        hint: '请选择不合格类型',
        text: 'proAuditTypeName',
        when: failed,
        changed: (judged) => Object.assign(judged, { proAuditTypeCause: '', proAuditTypeCauseName: '' }),
      }),
      entry('不合格原因', 'proAuditTypeCause', () => causes.value, {
        hint: '请选择不合格原因',
        text: 'proAuditTypeCauseName',
        when: (judged) => failed(judged) && isChosen(judged.proAuditType),
      }),
    ],
    checks: [
      needed('proAuditType', '请选择不合格类型', failed),
      needed('proAuditTypeCause', '请选择不合格原因', failed),
    ],
  }
}

const failureReason: Questions = {
  fields: [
    entry('不合格原因', 'proAuditType', 'pro_audit_type', {
      hint: '请选择不合格原因',
      text: 'proAuditTypeName',
      when: failed,
    }),
  ],
  checks: [needed('proAuditType', '请选择不合格原因', failed)],
}

const variables: CompletionAudit['variables'] = [
  'isCityexamine',
  'cityExamine',
  'isProexamine',
  'proAuditType',
  'proExamine',
]
const frame = { title: '作业完工审核', backTo: 'pages/task/projecttasklist' }

export const constructionCompletion: CompletionAudit = {
  ...frame,
  view: constructionView,
  useStep(name, signIn) {
    if (name === cityStep) return step(city, { first: offlineReport })
    return name === provinceStep ? step(province, { reasons: useFailureReasons(signIn) }) : undefined
  },
  variables: [...variables, 'offlineClock', 'proAuditTypeCause'],
}

export const baseCompletion: CompletionAudit = {
  ...frame,
  view: baseView,
  useStep(name) {
    if (name === cityStep) return step(city)
    return name === provinceStep ? step(province, { reasons: failureReason }) : undefined
  },
  variables,
}

export const maintenanceCompletion: CompletionAudit = {
  title: '维护完工审核',
  view: maintenanceView,
  useStep: () => step(city),
  variables,
}

/** Either verdict completes the task. A step that the app doesn't know would complete it without one. */
export function submitAction({ variables }: CompletionAudit, step?: Step): TaskAction<SignIn> {
  if (!step)
    return { text: '提交', deed: 'send', checks: [check(() => true, '无法识别当前审核环节，无法提交')] }
  const { company, fields, checks } = step
  const isAsked = (variable: string) => fields.some(({ name }) => name === variable)
  // What passes has no reason to fail; everything else that is out of sight is sent as the record has it.
  const isSent = (variable: string, signIn: SignIn) =>
    isAsked(variable) && (failed(signIn) || !variable.startsWith('proAuditType'))
  return {
    text: '提交',
    deed: 'send',
    checks,
    send: (signIn) => ({
      flag: 'ok',
      comment: signIn[company.opinion],
      variables: {
        auditType: company === city ? '1' : '2',
        ...Object.fromEntries(
          variables.map((name) => [name, isSent(name, signIn) ? (signIn[name] ?? '') : '']),
        ),
      },
    }),
  }
}
