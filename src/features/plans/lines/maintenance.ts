/*
 * Describes the maintenance line of the daily plans: its addresses, its form and its detail page.
 * The form starts from `blank`, is filled by the project and the fields, and is then held against
 * `checks`, whose first problem is the one reported. Unlike construction it has no deadline, so a
 * plan for the same day passes, but it makes the user choose the hours. Much hangs on repairType,
 * which through `touchesPower` and `touchesFoundation` decides whether the power, node and pouring
 * questions are put.
 */
import { heading } from '@/blocks/forms/fields'
import { cardSets } from '@/blocks/persons/card-sets'
import { check, needed, needing } from '@/common/checks'
import {
  hasNoSpecialists,
  hasSpecialists,
  inFirePeriod,
  liesInForest,
  touchesFoundation,
  touchesPower,
} from '../conditions'
import { mobile, noReport, noScheme, warning, unitKnown } from '../form/checks'
import * as ask from '../form/fields'
import { setFirePeriod, takeMaintenanceProject } from '../form/project'
import type { PlanLine } from '../line'
import { blankPlan } from '../plan'
import { crewRows, flagRows, fireRows, hourRows, planRows } from '../rows'

/**
 * Stands for hours that nobody has chosen. The form starts with this text and the first check
 * compares with it character by character, so both must use the same constant. Other hours get
 * past that check, even ["18:00","00:00"], since their order is not looked at.
 */
const noHours = '["00:00","00:00"]'

/**
 * Each `noReport` stands behind the `needed` of the same flag, so a missing answer is asked for
 * before the answer "2" is turned away, and both share `touchesPower`, so other repairs are not
 * held up by a leftover flag. The people depend on isSpecial: with "1" specialId is required and
 * workerId may be empty, with "2" it is workerId that counts, while constId is required either
 * way. The detail copies the shared isAgain row to add a condition, which leaves `planRows`
 * unchanged for other pages.
 */
export const maintenance: PlanLine = {
  api: 'orvex/wh/dailywork/',
  pages: 'pages/apps/whgz/',
  list: {
    title: '每日作业填报(维护)',
    path: 'orvex/wh/dailywork/appQuickList',
    placeholder: '请输入项目名称搜索',
    leader: 'workerManagerNameStr',
  },
  form: {
    title: '每日作业填报(维护)',
    blank: {
      // prettier-ignore
      ...blankPlan(
        'projectId', 'projectName', 'pmsCode', 'stationCode', 'cityId', 'cityName', 'areaId', 'areaName',
        'address', 'latitude', 'longitude', 'workDateTime', 'isForestGrassland', 'isForestGrasslandName',
        'firePeriod', 'firePeriodName', 'fireRisk', 'fireRiskName', 'warningLevel', 'warningLevelName',
        'checkMethods', 'checkMethodsName', 'constructionType', 'constructionTypeStr', 'buildType',
        'buildTypeStr', 'repairType', 'repairTypeStr', 'safetyriskType', 'safetyriskTypeStr',
        'isSafetyriskType', 'isSafetyriskTypeName', 'updateSafetyriskType', 'repairContent',
        'repairContentStr', 'isCutoff', 'isCutoffName', 'isOltlibrary', 'isOltlibraryName', 'isAgain',
        'isSimple', 'isSimpleName', 'simpleType', 'simpleTypeName', 'workType', 'workerCompany',
        'workerCompanyName', 'workerManager', 'workerManagerName', 'linkman', 'telephone', 'auditCauseUser',
        'auditCauseUserName', 'isSpecialName', 'isNeedSchemeName', 'constId', 'specialId', 'workerId',
      ),
      workTimes: noHours,
      isSpecial: '2',
      isNeedScheme: '1',
    },
    // A function, because the answer about the fire period needs the dictionaries.
    // isForestGrassland is shown but cannot be edited here. The question about firePeriod appears
    // only where `liesInForest` holds, yet its check has no condition, so for other sites the plan
    // must already carry a value. Conditions on the power and pouring questions match those in
    // `checks`; changing one side alone would demand an answer that the page does not ask for.
    fields: (dictionaries) => [
      heading('项目'),
      ask.project('pages/apps/whgz/projectchooselist'),
      ask.cityName,
      ask.areaName,
      ask.pmsCode,
      ask.stationCode,
      ask.address,

      heading('作业时间'),
      ask.workDate('不能选择当前日期之前的作业日期'),
      ask.hours,

      heading('防火'),

      ask.noOrYes('森林草原区域作业：', 'isForestGrassland', { editable: () => false }),
      ask.noOrYes('是否属于防火期：', 'firePeriod', {
        when: liesInForest,
        // Passes the new answer on to `setFirePeriod`, which receives the whole plan and the
        // dictionaries and so can bring dependent fields in line. The answer is read back from the
        // plan, so the field must have stored it first; an unset one is handed over as an empty
        // text.
        changed: (plan) => setFirePeriod(plan, plan.firePeriod ?? '', dictionaries),
      }),
      ask.once(ask.fireRisk),
      ask.warningLevel,
      ask.checkMethods,

      heading('整治内容'),

      ask.constructionType,
      ask.buildType,
      ask.longText('PMS设计规模', 'repairContent'),
      ask.once(ask.entry('整治类型', 'repairType', 'repair_type', { text: 'repairTypeStr' })),
      ask.once(
        ask.entry('风险等级', 'safetyriskType', 'safetyrisk_type', {
          text: 'safetyriskTypeStr',
        }),
      ),
      ask.noOrYes('是否需要断电割接：', 'isCutoff', { when: touchesPower }),
      ask.involvedOrNot('是否涉及二次浇筑：', 'isAgain', { when: touchesFoundation }),
      ask.noOrYes('是否在OLT或传输节点站：', 'isOltlibrary', { when: touchesPower }),

      heading('施工班组'),
      ask.ownUnit,
      ask.leader,
      ask.telephone,

      heading('监理与方案'),

      ask.given('现场监理', 'auditCauseUserName'),
      ask.isSpecial,
      ask.isNeedScheme,

      ...ask.people,
    ],
    dictionaries: ['fire_risk', 'check_methods'],
    takeProject: takeMaintenanceProject,
    ownUnit: true,
    authorManages: false,
    cards: cardSets.editable,
    checks: [
      needing(
        ['workTimes'],
        check(({ workTimes }) => workTimes === noHours, '请选择作业时间段！', { at: 'workTimes' }),
      ),
      needed('projectName', '请选择项目！'),
      needed('address', '请输入详细地址描述！'),
      needed('workDateTime', '请选择作业日期'),
      needed('firePeriod', '请选择是否属于防火期'),
      needed('fireRisk', '请选择火险区域划分', inFirePeriod),
      needed('warningLevel', '请选择预警等级', inFirePeriod),
      needed('checkMethods', '请选择三方检查方式', inFirePeriod),
      warning,
      needed('repairType', '请选择维护改造整治类型'),
      needed('safetyriskType', '请选择风险等级'),
      needed('repairContent', '请输入PMS设计规模'),
      unitKnown,
      needed('workerManager', '请选择施工班组长'),
      needed('telephone', '请填写施工班组长电话'),
      mobile('请填写正确的施工班组长电话'),
      needed('isSpecial', '请选择是否涉及现场作业人员-特种人员'),
      needed('isCutoff', '请选择是否需要断电割接', touchesPower),
      noReport('isCutoff', touchesPower),
      needed('isOltlibrary', '请选择是否在OLT或传输节点站', touchesPower),
      noReport('isOltlibrary', touchesPower),
      needed('isNeedScheme', '请选择是否需要上传施工方案'),
      noScheme,
      needed('constId', '请至少选择一条项目管理人员数据'),
      needed('specialId', '请选择所涉及的特种人员', hasSpecialists),
      needed('workerId', '请至少选择一条作业人员数据', hasNoSpecialists),
      needed('isAgain', '请选择是否涉及二次浇筑', touchesFoundation),
    ],
    confirmsFireRisk: true,
  },
  detail: {
    title: '每日作业详情(维护)',
    rows: [
      planRows.projectName,
      planRows.cityName,
      planRows.areaName,
      planRows.pmsCode,
      planRows.stationCode,
      planRows.address,
      ...hourRows,
      planRows.firePeriod,
      ...fireRows,
      planRows.buildType,
      planRows.designScale,
      planRows.repairType,
      planRows.riskLevel,
      planRows.isCutoff,
      { ...planRows.isAgain, when: touchesFoundation },
      planRows.isOltlibrary,
      ...crewRows,
      planRows.auditCauseUser,
      ...flagRows,
    ],
    cards: cardSets.read,
    sendsHoursInWords: false,
  },
  cancel: { title: '取消每日作业(维护)' },
}
