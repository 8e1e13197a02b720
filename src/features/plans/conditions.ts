import { same } from '@/common/util'
import type { Plan } from './plan'

/** What is true of a plan, and so decides what is asked and shown. */
export type Condition = (plan: Plan) => boolean

const fieldIs =
  (field: keyof Plan, ...codes: string[]): Condition =>
  (plan) =>
    codes.some((code) => same(plan[field], code))

export const liesInForest = fieldIs('isForestGrassland', '2')
/** Repairs are asked for the fire period wherever they are. */
export const asksFirePeriod: Condition = (plan) => liesInForest(plan) || isRepair(plan)
export const inFirePeriod = fieldIs('firePeriod', '2')

export const isRenovation = fieldIs('buildType', '2')
export const isSimpleRenovation: Condition = (plan) => isRenovation(plan) && same(plan.isSimple, '2')
export const isRepair = fieldIs('buildType', '3')
export const isNoRepair: Condition = (plan) => !isRepair(plan)
const isJudgedAnew = fieldIs('isSafetyriskType', '2')
/** A repair whose risk type somebody has changed. */
export const hasChangedRisk: Condition = (plan) => isRepair(plan) && isJudgedAnew(plan)
const hasLevel = fieldIs('repairType', '1', '2')
export const isLevelledRepair: Condition = (plan) => isRepair(plan) && hasLevel(plan)
export const hasMast = fieldIs('workType', '3')

/** Repairs that may cut the power or touch a transmission node. */
export const touchesPower = fieldIs('repairType', '3', '4')
/** Repairs that may need a second pouring of the foundation. */
export const touchesFoundation = fieldIs('repairType', '1')

export const hasSpecialists = fieldIs('isSpecial', '1')
export const hasNoSpecialists: Condition = (plan) => !hasSpecialists(plan)

export const wasCancelled: Condition = (plan) => !!plan.failureReasons

const isOpen = fieldIs('status', '1', '11')
const isWanted = fieldIs('isCancel', '0')

const isAboutCancellation = fieldIs('status', '2', '4')
/** Somebody has asked to cancel it, and a review may still refuse that. */
export const isGivenUp: Condition = (plan) => !isWanted(plan) || isAboutCancellation(plan)

/** The construction unit's administrator may ask to cancel a plan until its work begins. */
export const canCancel = (plan: Plan, roleCode: string) =>
  roleCode === 'constadmin' && isWanted(plan) && isOpen(plan)
