/*
 * Builds the questions that the plan forms ask, each tied to one property of the plan. The first
 * half wraps the general field builders so that property names are checked against the plan and a
 * hint is made from the label; the second half uses them for ready-made questions, which a
 * business line puts in its own order. A condition in `when` reads the plan itself, and the code
 * that takes over a project tests it too, emptying answers whose question has gone. Changing a
 * condition here therefore also changes what is wiped.
 */
import type { DictCode, DictItem } from '@/blocks/dictionary'
import type { Field, FieldOptions } from '@/blocks/forms/field'
import * as field from '@/blocks/forms/fields'
import { personGroups, personKinds, type PersonKind } from '@/blocks/persons/persons'
import { getToday } from '@/common/dates'
import { same } from '@/common/util'
import { hasSpecialists, inFirePeriod, isSimpleRenovation } from '../conditions'
import type { Plan } from '../plan'
import HoursField from './HoursField.vue'
import LeaderField from './LeaderField.vue'
import PeopleField from './PeopleField.vue'
import ProjectField from './ProjectField.vue'
import SupervisorField from './SupervisorField.vue'

/** The fields of a plan that hold what somebody has entered. */
export type Entry = keyof Omit<Plan, 'status' | 'isCancel'>

/** The dictionaries that a form has loaded. */
export type Dictionaries = Partial<Record<DictCode, DictItem[]>>

type Asked = FieldOptions<Plan>

/** What comes with the project or the user, and can only be read. */
export const given = (label: string, name: Entry, options?: field.GivenOptions<Plan>) =>
  field.given<Plan>(label, name, options)

/**
 * The options are spread last, so a hint given by the caller replaces the one made from the label.
 */
export const text = (label: string, name: Entry, options?: Asked & field.TextOptions) =>
  field.text<Plan>(label, name, { hint: `请输入${label}`, ...options })

export const longText = (label: string, name: Entry, options?: Asked) =>
  field.longText<Plan>(label, name, { hint: `请输入${label}`, lines: 3, limit: 10_000, ...options })

/**
 * `code` names the dictionary to pick from. With `text`, a second property holds the words beside
 * the key: an entry with key "3" and value "低" leaves "3" in `fireRisk` and "低" in `fireRiskName`.
 * Both are emptied together when a new project hides the question.
 */
export const entry = (
  label: string,
  name: Entry,
  code: DictCode,
  options?: Asked & field.PickOptions<Plan>,
) => field.entry<Plan>(label, name, code, { hint: `请选择${label}`, ...options })

/** Stays as it is once it is set, by the project or by the user. */
export const once = (asked: Field<Plan>): Field<Plan> & field.PickOptions<Plan> => ({
  ...asked,
  locked: () => true,
})

/**
 * The first call fixes the answers, the second makes a field from them.
 */
const question =
  (...offered: [value: string, text: string][]) =>
  (label: string, name: Entry, options?: Asked) =>
    field.choice<Plan>(label, name, field.answers(...offered), options)

/**
 * Mind the direction: here "2" is the yes, while in `involvedOrNot` the yes is "1". Rules compare
 * these bare values, as `deskOnly` does with "2".
 */
export const noOrYes = question(['1', '否'], ['2', '是'])
export const involvedOrNot = question(['1', '涉及'], ['2', '不涉及'])
export const sideOrPatrol = question(['1', '旁站'], ['2', '巡视'])

export const project = (picker: string) =>
  field.own<Plan, { picker: string }>(ProjectField, '项目名称', 'projectName', { hint: '请选择项目', picker })
export const pmsCode = given('PMS编码', 'pmsCode')
export const stationCode = given('站址编码', 'stationCode')
export const cityName = given('地市', 'cityName')
export const areaName = given('区县', 'areaName')
export const address = text('详细地址描述', 'address')
/**
 * Only days before today are refused, so today itself passes. Today is read anew at each call, not
 * once when the form is built.
 */
export const workDate = (pastText: string) =>
  field.date<Plan>('作业日期', 'workDateTime', {
    hint: '请选择作业日期',
    refuse: (_, day) => day < getToday() && pastText,
  })
export const hours = field.own<Plan>(HoursField, '作业时间段', 'workTimes')
export const constructionType = once(
  entry('项目类型', 'constructionType', 'construction_type', { text: 'constructionTypeStr' }),
)
export const buildType = given('建设方式', 'buildTypeStr')
export const simpleType = entry('简单改造类型', 'simpleType', 'simple_type', { when: isSimpleRenovation })
/**
 * Usually preset from the district by `setFirePeriod`; an answer that the user has given first is
 * not overwritten.
 */
export const fireRisk = entry('火险区域划分', 'fireRisk', 'fire_risk', {
  text: 'fireRiskName',
  when: inFirePeriod,
})
/**
 * Has no preset: `setFirePeriod` empties it, and the user has to answer.
 */
export const warningLevel = entry('预警等级', 'warningLevel', 'warning_level', {
  text: 'warningLevelName',
  when: inFirePeriod,
})
export const checkMethods = entry('三方检查方式', 'checkMethods', 'check_methods', {
  text: 'checkMethodsName',
  when: inFirePeriod,
})
export const ownUnit = given('施工单位', 'workerCompanyName')
export const chosenUnit: Field<Plan> = field.chosenOn(
  '施工单位',
  'workerCompanyName',
  'pages/choose/constChooselist',
  {
    hint: '请选择施工单位',
    key: 'TEMP_CONST_UNIT',
    // Choosing the same unit again changes nothing, so the leader and the number survive. With
    // another unit they are emptied only if a leader was set; a number typed before any leader was
    // chosen stays.
    take(plan, { id, deptName }) {
      if (same(plan.workerCompany, id)) return
      Object.assign(plan, { workerCompany: id, workerCompanyName: deptName })
      // The leader of another unit goes, and so does the number.
      if (plan.workerManager) plan.workerManager = plan.workerManagerName = plan.telephone = ''
    },
  },
)
export const leader = field.own<Plan>(LeaderField, '施工班组长', 'workerManager', {
  hint: '请选择施工班组长',
})
export const supervisor = field.own<Plan>(SupervisorField, '现场监理', 'auditCauseUser', {
  hint: '请选择现场监理',
})
export const telephone = text('施工班组长电话', 'telephone', { keyboard: 'tel' })
export const isSpecial = involvedOrNot('是否涉及特种人员：', 'isSpecial')
export const isNeedScheme = noOrYes('是否需要上传施工方案：', 'isNeedScheme')

/** The three groups of people, at the end of every form. */
export const people = personKinds.map((kind) =>
  field.own<Plan, { kind: PersonKind }>(PeopleField, personGroups[kind].heading, personGroups[kind].ids, {
    kind,
    apart: true,
    // Only the specialists can be hidden. `missingPersons` tests the same condition, so hidden
    // specialists are not asked for; keep the two in step.
    when: (plan) => kind !== 'specialist' || hasSpecialists(plan),
  }),
)
