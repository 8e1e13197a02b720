/*
 * Holds the read-only rows of a plan, each a label, a value and, for some, a condition under which
 * it is shown. Pages build their detail from these rows and the small groups at the end, so a
 * label or condition changed here changes on every page that takes the row. Coded fields are read
 * through the text beside them, such as buildTypeStr for buildType, so a plan that carries only
 * the code has no text to show. A page that needs a variant spreads the row into a new object and
 * leaves the shared one alone.
 */
import { given, type Field } from '@/blocks/forms/fields'
import * as is from './conditions'
import { spokenHours, type Plan } from './plan'

/** A row of a plan as it is read. */
function row(label: string, value: keyof Plan, when?: is.Condition): Field<Plan> {
  // Takes only the name of a field. A value that must be worked out calls `given` directly, as the
  // hours do to turn ["08:00","18:00"] into 08:00至18:00.
  return given(label, value, { when })
}

/**
 * Every row that a page may show of a plan. A page takes those that it wants, in its own order:
 *
 *     const rows = [planRows.projectName, ...crewRows, { ...planRows.isUrgent, label: '是否属于紧急作业' }]
 */
export const planRows = {
  projectName: row('项目名称', 'projectName'),
  pmsCode: row('PMS编码', 'pmsCode'),
  stationCode: row('站址编码', 'stationCode'),
  cityName: row('地市', 'cityName'),
  areaName: row('区县', 'areaName'),
  address: row('详细地址描述', 'address'),
  workDateTime: row('作业日期', 'workDateTime'),
  workTimes: given<Plan>('作业时间段', ({ workTimes }) => spokenHours(workTimes)),

  constructionType: row('项目类型', 'constructionTypeStr'),
  buildType: row('建设方式', 'buildTypeStr'),
  isSimple: row('是否简单改造', 'isSimpleName', is.isRenovation),
  simpleType: row('简单改造类型', 'simpleTypeName', is.isSimpleRenovation),
  buildMode: row('分项建设方式', 'buildModeName'),
  workType: row('作业分项风险类型', 'workTypeStr'),
  orvexHeight: row('塔桅设计高度(m)', 'orvexHeight', is.hasMast),

  // The maintenance line asks these of every plan …
  designScale: { ...row('PMS设计规模', 'repairContent'), below: true },
  repairType: row('整治类型', 'repairTypeStr'),
  riskLevel: row('风险等级', 'safetyriskTypeStr'),
  isCutoff: row('是否需要断电割接', 'isCutoffName', is.touchesPower),
  isOltlibrary: row('是否在OLT或传输节点站', 'isOltlibraryName', is.touchesPower),
  isAgain: row('是否涉及二次浇筑', 'isAgainName'),

  // … and the other lines theirs of repairs only.
  repairRisk: row('作业风险类型', 'safetyriskTypeStr', is.isRepair),
  isRiskChanged: row('是否修改作业风险类型', 'isSafetyriskTypeName', is.isRepair),
  riskChangeReason: {
    ...row('修改作业风险类型的原因', 'updateSafetyriskType', is.hasChangedRisk),
    below: true,
  },
  repairKind: row('整治类型', 'repairTypeStr', is.isRepair),
  repairLevel: row('整治级别', 'typeLevelName', is.isLevelledRepair),
  repairContent: { ...row('整治内容', 'repairContent', is.isRepair), below: true },

  workerCompany: row('施工单位', 'workerCompanyName'),
  workerManager: row('施工班组长', 'workerManagerName'),
  telephone: row('施工班组长电话', 'telephone'),

  isForestGrassland: row('森林草原区域作业', 'isForestGrasslandName'),
  firePeriod: row('是否属于防火期', 'firePeriodName'),
  fireRisk: row('火险区域划分', 'fireRiskName', is.inFirePeriod),
  warningLevel: row('预警等级', 'warningLevelName', is.inFirePeriod),
  checkMethods: row('三方检查方式', 'checkMethodsName', is.inFirePeriod),

  supervisionMode: row('监理工作方式', 'supervisionModeName'),
  auditCauseUser: row('现场监理', 'auditCauseUserName'),
  auditCauseUserTel: row('现场监理电话', 'auditCauseUserNameTel'),
  isSpecial: row('是否涉及特种人员', 'isSpecialName'),
  isUrgent: row('是否紧急作业', 'isUrgentName'),
  isNeedScheme: row('是否需要上传施工方案', 'isNeedSchemeName'),
  status: row('作业计划状态', 'statusName'),
  failureReasons: row('作业取消原因', 'failureReasons', is.wasCancelled),
  specificContents: { ...row('具体施工内容', 'specificContents'), below: true },
}

/**
 * Maintenance puts the PMS and station codes between area and address, so it lists these rows
 * singly.
 */
export const placeRows = [planRows.cityName, planRows.areaName, planRows.address]
/**
 * The hours pass through `spokenHours`, so a damaged list leaves its row empty instead of breaking
 * the page.
 */
export const hourRows = [planRows.workDateTime, planRows.workTimes]
export const typeRows = [planRows.constructionType, planRows.buildType]
/**
 * Each row has its own condition, so the group can be spread into a page whatever the plan is
 * about.
 */
export const renovationRows = [planRows.isSimple, planRows.simpleType]
export const crewRows = [planRows.workerCompany, planRows.workerManager, planRows.telephone]
/**
 * All three are shown in the fire period only. The row firePeriod has no such condition and is
 * left out, so pages place it themselves.
 */
export const fireRows = [planRows.fireRisk, planRows.warningLevel, planRows.checkMethods]
export const flagRows = [planRows.isSpecial, planRows.isNeedScheme]
