/*
 * Composes the three views through which finished work is judged, one each for construction,
 * maintenance and the base line. Rows common to several views are grouped first and spread into
 * each, so a change to a group reaches every view that uses it. The paths come from audit-view,
 * and the completion tasks pick the view they need.
 */
import { cardSets } from '@/blocks/persons/card-sets'
import { same } from '@/common/util'
import { isNoRepair } from '@/features/plans/conditions'
import { crewRows, flagRows, hourRows, placeRows, planRows, typeRows } from '@/features/plans/rows'
import { itemsToRead } from '@/features/sign-ins/checklist'
import * as rows from '@/features/sign-ins/rows'
import { isOneOf, isRepair } from '@/features/sign-ins/sign-in'
import { paths, type AuditedPlan, type AuditView } from './audit-view'

/** What the reviews of finished work show on each line. */

const planHead = [
  planRows.projectName,
  planRows.pmsCode,
  ...placeRows,
  ...hourRows,
  planRows.firePeriod,
  ...typeRows,
]

/**
 * Used by the construction and base views; maintenance builds on planHead alone.
 */
const buildingRows = [
  ...planHead,
  planRows.isSimple,
  {
    ...planRows.simpleType,
    // Both conditions must hold: a plan with projectType 2 and isSimple 1 doesn't show this row.
    // The spread makes a copy, so the shared row keeps its own condition.
    when: (plan: AuditedPlan) => same(plan.projectType, 2) && same(plan.isSimple, 2),
  },
  { ...planRows.workType, when: isNoRepair },
  ...crewRows,
  planRows.repairRisk,
]

const typedRows = [
  ...rows.siteRows,
  ...rows.typeRows,
  ...rows.only(
    (signIn) => !isRepair(signIn),
    [rows.row('二级类型', 'workItemName'), rows.row('三级类型', 'workItemTypeName')],
  ),
]

/**
 * A function because the legend above the items differs by view; without an argument it is the one
 * for construction.
 */
const evidenceRows = (legend = rows.legends.construction) => [
  rows.contentRow,
  legend,
  itemsToRead,
  ...rows.reviewRows('施工项目经理审核意见'),
]

export const constructionView: AuditView = {
  ...paths.construction,
  planFields: [...buildingRows, ...flagRows],
  cards: cardSets.completion,
  fields: [...typedRows, ...evidenceRows()],
}

/**
 * The maintenance audit in list-audits extends this view, so new fields here appear there too,
 * whereas its plan fields are replaced.
 */
export const maintenanceView: AuditView = {
  ...paths.maintenance,
  planFields: [
    ...planHead,
    planRows.designScale,
    planRows.repairType,
    planRows.riskLevel,
    ...crewRows,
    ...flagRows,
  ],
  cards: cardSets.completion,
  fields: [
    ...rows.siteRows,
    ...rows.typeRows,
    ...rows.repairRows,
    ...evidenceRows(rows.legends.maintenanceRead),
  ],
}

/**
 * Repairs get rows of their own in place of the second and third level types, and the repair level
 * shows only for repairType 1 or 2.
 */
export const baseView: AuditView = {
  ...paths.base,
  planFields: [
    ...buildingRows,
    planRows.isRiskChanged,
    planRows.riskChangeReason,
    planRows.repairKind,
    planRows.repairLevel,
    planRows.repairContent,
    ...flagRows,
  ],
  cards: cardSets.completion,
  fields: [
    ...typedRows,
    ...rows.only(isRepair, [
      rows.row('作业风险类型', 'safetyriskTypeStr'),
      rows.repairType,
      rows.row('整治级别', 'itemSenceOneName', ({ repairType }) => isOneOf(repairType, 1, 2)),
    ]),
    ...evidenceRows(rows.legends.base),
  ],
}
