/*
 * Describes the construction line of the daily plans as one value: where its requests and pages
 * lie, what its form starts with, asks and refuses, and what its detail page shows. A fresh plan
 * starts from `blank`, the fields and the chosen project fill it, and `checks` name the first
 * problem that is left. Where a field and its check share a condition, as the mast height does
 * with `hasMast`, a hidden question is not demanded, so the two conditions have to change
 * together.
 */
import { heading } from '@/blocks/forms/fields'
import { cardSets } from '@/blocks/persons/card-sets'
import { needed } from '@/common/checks'
import {
  hasMast,
  hasSpecialists,
  inFirePeriod,
  isRenovation,
  isSimpleRenovation,
  liesInForest,
} from '../conditions'
import { deadline, mobile, noScheme, warning, unitKnown } from '../form/checks'
import * as ask from '../form/fields'
import { takeConstructionProject } from '../form/project'
import type { PlanLine } from '../line'
import { blankPlan } from '../plan'
import { crewRows, fireRows, hourRows, planRows, renovationRows, typeRows } from '../rows'

/**
 * The order of `checks` is the order in which a user hears the complaints. A check on what a value
 * says stands behind the one that asks for the value: `deadline` behind workDateTime, `warning`
 * behind fireRisk and warningLevel, `mobile` behind telephone, `noScheme` behind isNeedScheme. The
 * preset isSpecial "2" keeps a fresh plan from being asked for specialists; with "1" specialId is
 * needed as well.
 */
export const construction: PlanLine = {
  api: 'orvex/js/dailywork/',
  pages: 'pages/apps/jsgl/',
  list: {
    title: '每日作业填报(建设)',
    path: 'orvex/js/dailywork/appQuickList',
    placeholder: '请输入项目名称或作业日期搜索',
    leader: 'workerManagerNameStr',
  },
  form: {
    title: '每日作业填报(建设)',
    blank: {
      // prettier-ignore
      ...blankPlan(
        'projectId', 'projectName', 'pmsCode', 'stationCode', 'cityId', 'cityName', 'areaId', 'areaName',
        'address', 'latitude', 'longitude', 'workDateTime', 'constructionType', 'constructionTypeStr',
        'buildType', 'buildTypeStr', 'buildMode', 'workType', 'orvexHeight', 'isSimple', 'isSimpleName',
        'simpleType', 'simpleTypeName', 'specificContents', 'isForestGrassland', 'firePeriod',
        'firePeriodName', 'fireRisk', 'fireRiskName', 'warningLevel', 'warningLevelName', 'workerCompany',
        'workerCompanyName', 'workerManager', 'workerManagerName', 'linkman', 'telephone', 'supervisionMode',
        'auditCauseUser', 'auditCauseUserName', 'isSpecialName', 'isNeedSchemeName', 'constId', 'constName',
        'specialId', 'specialName', 'workerId', 'workerName',
      ),
      workTimes: '["08:00","18:00"]',
      checkMethods: '1',
      checkMethodsName: '远程会议视频检查',
      isSpecial: '2',
      isNeedScheme: '1',
    },
    // The list is a function because the question about simple renovation needs the entries of
    // `work_type`, which must therefore stay in `dictionaries` below. The order here is that of
    // the page alone: the fire questions follow the crew, yet `checks` complain of them before the
    // project type and the crew.
    fields: (dictionaries) => [
      heading('项目'),
      ask.project('pages/apps/jsgl/projectchooselist'),
      ask.pmsCode,
      ask.cityName,
      ask.areaName,
      ask.stationCode,
      ask.address,

      heading('作业时间'),
      ask.workDate('请选择当前日期之后的时间日期'),
      ask.hours,

      heading('建设类型'),

      ask.constructionType,
      ask.buildType,
      ask.noOrYes('是否简单改造：', 'isSimple', {
        when: isRenovation,
        // Runs after a new answer and reads it from the plan, so it counts on the field having
        // stored isSimple already.
        changed: (plan) => {
          // Cleared for either answer: after "1" no type of simple renovation may stay behind, and
          // after "2" the check asks for a fresh choice.
          plan.simpleType = ''
          // A simple renovation gets the third entry of the dictionary by its position, so
          // reordering `work_type` changes what is filled in. With fewer than three entries, or no
          // dictionary, the value is empty. The answer "1" empties it too, and the check on
          // workType then demands a choice.
          plan.workType = plan.isSimple === '2' ? (dictionaries.work_type?.[2]?.dictKey ?? '') : ''
        },
      }),
      ask.simpleType,

      heading('施工班组'),
      ask.ownUnit,
      ask.leader,
      ask.telephone,

      heading('作业风险'),

      ask.entry('分项建设方式', 'buildMode', 'build_mode'),
      ask.entry('作业分项风险类型', 'workType', 'work_type', {
        // The height was given for the former type of work. Without the reset it would stay in the
        // plan unseen when the new type hides the field, or pass as the height for the new type
        // when it does not.
        changed: (plan) => (plan.orvexHeight = ''),
      }),
      ask.text('塔桅设计高度(m)', 'orvexHeight', { when: hasMast, keyboard: 'decimal' }),
      ask.given('是否属于防火期', 'firePeriodName', { when: liesInForest }),
      ask.fireRisk,
      ask.warningLevel,
      ask.checkMethods,

      heading('监理'),

      ask.sideOrPatrol('监理工作方式：', 'supervisionMode'),
      ask.supervisor,

      heading('施工内容'),

      ask.isSpecial,
      ask.isNeedScheme,
      ask.longText('具体施工内容', 'specificContents', { hint: '具体施工内容' }),

      ...ask.people,
    ],
    dictionaries: ['fire_risk', 'check_methods', 'work_type'],
    takeProject: takeConstructionProject,
    ownUnit: true,
    authorManages: true,
    cards: cardSets.correctable,
    checks: [
      needed('projectName', '请选择项目！'),
      needed('address', '请输入详细地址描述！'),
      needed('stationCode', '请输入站址编码！'),
      needed('workDateTime', '请选择作业日期'),
      needed('firePeriodName', '请选择是否属于防火期', liesInForest),
      needed('fireRisk', '请选择火险区域划分等级', inFirePeriod),
      needed('warningLevel', '请选择预警等级', inFirePeriod),
      needed('checkMethods', '请选择防火期森林作业三方检查方式', inFirePeriod),
      deadline,
      warning,
      needed('constructionType', '请选择项目类型'),
      needed('isSimple', '请选择是否属于简单改造', isRenovation),
      needed('simpleType', '请选择简单改造类型', isSimpleRenovation),
      needed('workType', '请选择作业分项风险类型！'),
      needed('orvexHeight', '请填写人工塔所设计的塔桅高度', hasMast),
      unitKnown,
      needed('workerManager', '请选择施工单位班组长'),
      needed('telephone', '请填写施工班组长电话'),
      mobile('请输入正确的施工班组长电话！'),
      needed('supervisionMode', '请选择监理工作方式'),
      needed('auditCauseUser', '请选择现场监理'),
      needed('isSpecial', '请选择是否涉及现场作业人员-特种人员'),
      needed('isNeedScheme', '请选择是否需要上传施工方案'),
      noScheme,
      needed('specificContents', '请输入具体施工内容'),
      needed('specialId', '请选择所涉及的特种人员', hasSpecialists),
    ],
    confirmsFireRisk: true,
  },
  detail: {
    title: '每日作业详情(建设)',
    rows: [
      planRows.projectName,
      planRows.pmsCode,
      planRows.stationCode,
      planRows.cityName,
      planRows.areaName,
      planRows.address,
      ...hourRows,
      ...typeRows,
      ...renovationRows,
      ...crewRows,
      planRows.buildMode,
      planRows.workType,
      planRows.orvexHeight,
      planRows.firePeriod,
      ...fireRows,
      planRows.supervisionMode,
      planRows.auditCauseUser,
      planRows.auditCauseUserTel,
      planRows.isSpecial,
      planRows.isUrgent,
      planRows.isNeedScheme,
      planRows.status,
      planRows.failureReasons,
      planRows.specificContents,
    ],
    cards: cardSets.read,
    sendsHoursInWords: true,
  },
  cancel: { title: '取消每日作业(建设)' },
}
