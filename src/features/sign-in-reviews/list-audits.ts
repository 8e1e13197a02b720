/*
 * Defines the audits that are opened from a list instead of a task. Each joins the company that
 * judges, the keys and path for its verdict, and the view to read beforehand. Maintenance has one
 * audit, by the province, built on the view of its completion task; the base line has two, by city
 * and province, which share everything but the company.
 */
import { given } from '@/blocks/forms/fields'
import { cardSets } from '@/blocks/persons/card-sets'
import { same } from '@/common/util'
import { crewRows, fireRows, flagRows, hourRows, placeRows, planRows, typeRows } from '@/features/plans/rows'
import { baseKeys, maintenanceKeys, type AuditKeys } from '@/features/sign-ins/audit-offers'
import { itemsToRead } from '@/features/sign-ins/checklist'
import * as rows from '@/features/sign-ins/rows'
import { isEntry } from '@/features/sign-ins/sign-in'
import { always, paths, verdictField, type AuditedPlan, type AuditView } from './audit-view'
import { maintenanceView } from './completion-views'

/** The audit of a finished sign-in that is no task: it is opened from the list. */
export interface Audit {
  /**
   * Whose verdict and opinion this audit records.
   */
  company: rows.Company
  keys: AuditKeys
  /** Takes the verdict. */
  path: string
  view: AuditView
}

const { city, province, row } = rows

/**
 * The province judges here, so the city's verdict and opinion are added below the fields of the
 * task's view. The paths and cards are taken over, but the plan rows are listed anew. Rows passed
 * through always lose their condition and show for every plan; it works on copies, so other views
 * keep theirs.
 */
export const maintenanceAudit: Audit = {
  company: province,
  keys: maintenanceKeys,
  path: 'wh/scene/signin/putCityMsg',
  view: {
    ...maintenanceView,
    planFields: [
      planRows.projectName,
      planRows.pmsCode,
      planRows.stationCode,
      ...placeRows,
      ...hourRows,
      planRows.firePeriod,
      ...fireRows.map(always),
      ...typeRows,
      planRows.designScale,
      planRows.repairType,
      planRows.riskLevel,
      ...[planRows.isCutoff, planRows.isOltlibrary].map(always),
      ...crewRows,
      ...flagRows,
    ],
    fields: [...maintenanceView.fields, verdictField(city), rows.longRow('市公司审核意见', 'cityExamine')],
  },
}

/**
 * Splits the last plan rows of the base view: projectType 3 shows the risk, kind and content of
 * the repair, any other the risk type of the work item.
 */
const isUpkeep = ({ projectType }: AuditedPlan) => same(projectType, 3)

/**
 * The scene of a work item shows for types 1 to 4. A missing type becomes NaN and an empty one 0,
 * and both fail the comparison, so the row stays hidden.
 */
const baseAuditView: AuditView = {
  ...paths.base,
  planFields: [
    given('项目信息', 'projectName'),
    planRows.pmsCode,
    planRows.cityName,
    planRows.areaName,
    ...hourRows,
    planRows.address,
    given('建设类型', 'projectTypeStr'),
    ...crewRows,
    planRows.firePeriod,
    given('是否涉及现场作业人员-特种人员', 'isSpecialName'),
    given('作业分项风险类型', 'workTypeStr', { when: (plan) => !isUpkeep(plan) }),
    given('作业风险类型', 'safetyriskTypeStr', { when: isUpkeep }),
    given('整治类型', 'repairTypeStr', { when: isUpkeep }),
    given('作业内容', 'repairContentStr', { when: isUpkeep }),
  ],
  cards: cardSets.baseCompletion,
  fields: [
    row('项目信息', 'projectName'),
    row('地市', 'cityName'),
    row('区县', 'areaName'),
    row('打卡类型', 'workTypeName'),
    row('是否属于防火期', 'firePeriodName'),
    ...rows.momentRows,
    ...rows.only(isEntry, [
      row('作业项', 'workItemName'),
      row('作业项类型', 'workItemTypeName', ({ workItem }) => same(workItem, 1)),
      row(
        '作业项场景',
        'workItemSenceName',
        ({ workItemType }) => Number(workItemType) > 0 && Number(workItemType) < 5,
      ),
    ]),
    rows.contentRow,
    rows.legend('√ 需录制视频   ※关键部位（工序）需录制视频  -如涉及需录制视频'),
    itemsToRead,
    ...rows.reviewRows('审核意见', [rows.reviewTime]),
  ],
}

/**
 * Both audits hold the same view object, so a change to it at run time would show in the two of
 * them.
 */
const base = { keys: baseKeys, path: 'scene/signin/putCityMsg', view: baseAuditView }
export const cityAudit: Audit = { ...base, company: city }
export const provinceAudit: Audit = { ...base, company: province }
