import type { DictCode, DictItem } from '@/blocks/dictionary'
import { inFirePeriod, isSimpleRenovation, type Condition } from '../conditions'
import type { Plan } from '../plan'

/** The fields of a plan that hold what somebody has entered. */
export type Entry = keyof Omit<Plan, 'status' | 'isCancel'>

/** The dictionaries that a form has loaded. */
export type Dictionaries = Partial<Record<DictCode, DictItem[]>>

export interface Asked {
  /** Where the plan keeps the answer. */
  name: Entry
  label: string
  hint?: string
  when?: Condition
}

interface Typed {
  kind: 'text'
  keyboard?: 'tel' | 'decimal'
  long?: boolean
}

interface Answered {
  kind: 'choice'
  options: { text: string; value: string }[]
  /** The project has answered already. */
  given?: boolean
  chosen?: (plan: Plan, dictionaries: Dictionaries) => unknown
}

export interface Picked {
  kind: 'entry'
  code: DictCode
  /** Where the plan keeps the entry's text. */
  text?: Entry
  /** Stays as it is once it is set, by the project or by the user. */
  once?: boolean
  chosen?: (plan: Plan) => unknown
}

/** One question of a form: what it is for, and how it is answered. */
export type PlanField = Asked &
  (
    | Typed
    | Answered
    | Picked
    | { kind: 'date'; pastText: string }
    /** Comes with the project or the user, and can only be read. */
    | { kind: 'given' }
    | { kind: 'project' | 'unit' | 'hours' | 'leader' | 'supervisor' }
  )

export interface PlanSection {
  title: string
  fields: PlanField[]
}

export const given = (label: string, name: Entry, rest: Partial<Asked> = {}): PlanField => ({
  kind: 'given',
  name,
  label,
  hint: `请输入${label}`,
  ...rest,
})

export const text = (label: string, name: Entry, rest: Partial<Asked & Typed> = {}): PlanField => ({
  kind: 'text',
  name,
  label,
  hint: `请输入${label}`,
  ...rest,
})

export const entry = (
  label: string,
  name: Entry,
  code: DictCode,
  rest: Partial<Asked & Picked> = {},
): Asked & Picked => ({ kind: 'entry', name, label, code, hint: `请选择${label}`, ...rest })

const question =
  (...options: [value: string, text: string][]) =>
  (label: string, name: Entry, rest: Partial<Asked & Answered> = {}): PlanField => ({
    kind: 'choice',
    name,
    label,
    options: options.map(([value, text]) => ({ value, text })),
    ...rest,
  })

export const noOrYes = question(['1', '否'], ['2', '是'])
export const involvedOrNot = question(['1', '涉及'], ['2', '不涉及'])
export const sideOrPatrol = question(['1', '旁站'], ['2', '巡视'])

export const project: PlanField = {
  kind: 'project',
  name: 'projectName',
  label: '项目名称',
  hint: '请选择项目',
}
export const pmsCode = given('PMS编码', 'pmsCode')
export const stationCode = given('站址编码', 'stationCode')
export const cityName = given('地市', 'cityName')
export const areaName = given('区县', 'areaName', { hint: '' })
export const address = text('详细地址描述', 'address')
export const workDate = (pastText: string): PlanField => ({
  kind: 'date',
  name: 'workDateTime',
  label: '作业日期',
  hint: '请选择作业日期',
  pastText,
})
export const hours: PlanField = { kind: 'hours', name: 'workTimes', label: '作业时间段' }
export const constructionType = entry('项目类型', 'constructionType', 'construction_type', {
  text: 'constructionTypeStr',
  once: true,
})
export const buildType = given('建设方式', 'buildTypeStr')
export const simpleType = entry('简单改造类型', 'simpleType', 'simple_type', { when: isSimpleRenovation })
export const fireRisk = entry('火险区域划分', 'fireRisk', 'fire_risk', {
  text: 'fireRiskName',
  when: inFirePeriod,
})
export const warningLevel = entry('预警等级', 'warningLevel', 'warning_level', {
  text: 'warningLevelName',
  when: inFirePeriod,
})
export const checkMethods = entry('三方检查方式', 'checkMethods', 'check_methods', {
  text: 'checkMethodsName',
  when: inFirePeriod,
})
export const ownUnit = given('施工单位', 'workerCompanyName', { hint: '请选择施工单位' })
export const leader: PlanField = {
  kind: 'leader',
  name: 'workerManager',
  label: '施工班组长',
  hint: '请选择施工班组长',
}
export const telephone = text('施工班组长电话', 'telephone', { keyboard: 'tel' })
export const isSpecial = involvedOrNot('是否涉及特种人员：', 'isSpecial')
export const isNeedScheme = noOrYes('是否需要上传施工方案：', 'isNeedScheme')
