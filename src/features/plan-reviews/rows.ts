import { given, type Field } from '@/blocks/forms/fields'
import { hasMast, isNoRepair } from '@/features/plans/conditions'
import { crewRows, fireRows, flagRows, hourRows, placeRows, planRows, typeRows } from '@/features/plans/rows'
import type { ReviewField, ReviewedPlan } from './review'

/** Parts of a plan that several reviews show in the same order. */

export const siteRows = [planRows.projectName, planRows.pmsCode, ...placeRows]
export const codedSiteRows = [planRows.projectName, planRows.pmsCode, planRows.stationCode, ...placeRows]

export const itemRows = [
  { ...planRows.workType, when: isNoRepair },
  { ...planRows.orvexHeight, when: (plan: ReviewedPlan) => isNoRepair(plan) && hasMast(plan) },
]

export const changedRiskRows = [
  planRows.repairRisk,
  planRows.isRiskChanged,
  planRows.riskChangeReason,
  planRows.repairKind,
  planRows.repairContent,
]

const maintenanceWorkRows = [
  ...codedSiteRows,
  ...hourRows,
  ...typeRows,
  ...crewRows,
  { ...planRows.isUrgent, label: '是否属于紧急作业' },
  planRows.isForestGrassland,
  planRows.firePeriod,
  ...fireRows,
  planRows.repairType,
  planRows.riskLevel,
  planRows.designScale,
  planRows.isCutoff,
  planRows.isOltlibrary,
]
export const maintenanceRows = [...maintenanceWorkRows, ...flagRows]
export const maintenanceRowsWithPouring = [...maintenanceWorkRows, planRows.isAgain, ...flagRows]

/** A row of the review; the hint is for the step at which it is filled in. */
export const row = (
  label: string,
  value: ReviewField | 'auditCauseUserName' | 'causeTypeName' | 'causeReason',
  when?: (plan: ReviewedPlan) => unknown,
  hint = label,
): Field<ReviewedPlan> => ({ ...given(label, value, { when }), hint })
