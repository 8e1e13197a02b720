import { same } from '@/common/util'
import { isOneOf, type SignInRecord } from '../sign-in'

/** Which types of work a sign-in may name. A pick is judged by its position in the platform's dictionary. */

export type Typed = Pick<SignInRecord, 'constructionType' | 'buildType' | 'workItem' | 'repairType'> & {
  /** Whether the plan is a simple renovation; missing where no plan limits the types, or none has come yet. */
  simple?: boolean
}

type Limit = [applies: (typed: Typed) => boolean, positions: number[], refusal: string]

/** Why the entry at this position can't be picked; the first limit that is broken tells. */
const refusalBy = (limits: Limit[]) => (typed: Typed, position: number) =>
  limits.find(([applies, positions]) => applies(typed) && !positions.includes(position))?.[2]

const project = (type: number, mode?: number) => (typed: Typed) =>
  same(typed.constructionType, type) && (!mode || same(typed.buildType, mode))
const item =
  (...keys: number[]) =>
  (typed: Typed) =>
    isOneOf(typed.workItem, ...keys)
const repair =
  (...keys: number[]) =>
  (typed: Typed) =>
    isOneOf(typed.repairType, ...keys)

const isMastRenovation = project(1, 2)
const canBeSimple = (typed: Typed) => project(1)(typed) && item(5, 8)(typed)

/** Whether the plan has a say in these types. */
export const dependsOnPlan = (typed: Typed) => isMastRenovation(typed) || canBeSimple(typed)

export const secondLevelRefusal = refusalBy([
  [project(1, 1), [0, 1, 2, 3], '塔类新建类型，二级类型只能选择新建类型'],
  [
    isMastRenovation,
    [4, 5, 6, 7, 8],
    '塔类改造类型，二级类型只能选择土建改造、塔桅改造、塔桅拆除、配套改造、外市电改造',
  ],
  [
    (typed) => isMastRenovation(typed) && typed.simple === true,
    [4, 7],
    '作业计划为简单改造，二级类型只能选择土建改造、配套改造',
  ],
  [project(2), [9, 10], '类型为微站，二级类型只能选择涉及登高，与不涉及登高'],
  [project(4), [11, 12, 13], '类型为大项目，二级类型只能选择高铁、地铁、大型室分'],
  [project(5, 1), [0, 1, 2, 3], '拓展新建类型，二级类型只能选择新建类型'],
  [project(5, 2), [5, 7, 14], '拓展改造类型，二级类型只能选择塔桅改造、配套改造、塔桅+配套改造、'],
])

export const thirdLevelRefusal = refusalBy([
  [item(1, 2), [0, 1], '二级类型为新建塔基、新建塔桅，三级只能选择地面，楼面'],
  [item(4), [2, 3, 4, 5], '二级类型为新建外市电，三级只能选择架空、直埋、管道、沿墙'],
  [canBeSimple, [6, 7], '塔类二级类型为土建改造、配套改造三级只能选择简单和其他'],
  [
    (typed) => canBeSimple(typed) && typed.simple === true,
    [6],
    '作业计划为简单改造，塔类二级类型为土建改造、配套改造三级只能选择简单类型',
  ],
  [
    (typed) => canBeSimple(typed) && typed.simple === false,
    [7],
    '作业计划为非简单改造，塔类二级类型为土建改造、配套改造三级只能选择其他类型',
  ],
  [item(12), [8, 9], '二级类型为高铁(红线内)，三级只能选择澜岫，室分'],
])

export const riskLevelRefusal = refusalBy([
  [repair(7), [2], '整治类型为澜岫拆除，风险等级只能为高危作业'],
  [repair(6), [0], '整治类型为空调整治，风险等级只能为简单作业'],
  [repair(3, 4, 5), [0, 1], '整治类型为开关电源、蓄电池、机房整治;风险等级不能为高危作业'],
])

export const hasSecondLevel = (typed: Typed) => !project(3)(typed)

export const hasThirdLevel = (typed: Typed) =>
  ((project(1, 1)(typed) || project(5, 1)(typed)) && item(1, 2, 4)(typed)) ||
  (isMastRenovation(typed) && item(5, 8)(typed)) ||
  (project(4)(typed) && item(12)(typed))
