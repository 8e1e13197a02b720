/*
 * Describes the daily-work line as plain data: its addresses, its list, the form with its checks,
 * and the rows of the detail page. Questions, checks and rows come from shared modules, and only
 * their choice, order and conditions are settled here. The shared form code reads this object to
 * start an empty plan, load dictionaries, take over a project and decide how people are written.
 */
import { heading } from '@/blocks/forms/fields'
import { cardSets } from '@/blocks/persons/card-sets'
import { needed } from '@/common/checks'
import {
  asksFirePeriod,
  hasSpecialists,
  isNoRepair,
  isRenovation,
  isRepair,
  isSimpleRenovation,
} from '../conditions'
import { deadline, mobile, noScheme, unitKnown } from '../form/checks'
import * as ask from '../form/fields'
import { takeBaseProject } from '../form/project'
import type { PlanLine } from '../line'
import { blankPlan } from '../plan'
import { crewRows, flagRows, hourRows, planRows, renovationRows, typeRows } from '../rows'

/**
 * The blank plan already answers two questions: `isSpecial` "2" means not involved and
 * `isNeedScheme` "1" means no, so an untouched form passes their checks and `noScheme`. As
 * `authorManages` is false, people are sent as ids without names. The form never asks for the fire
 * risk or the check method, but `takeBaseProject` fills both from the two dictionaries listed, so
 * these must stay.
 */
export const base: PlanLine = {
  api: 'orvex/dailywork/',
  pages: 'pages/apps/',
  list: {
    title: '每日作业填报列表',
    path: 'orvex/dailywork/list',
    placeholder: '请输入项目名称搜索',
    leader: 'workerManagerName',
  },
  form: {
    title: '每日作业填报',
    blank: {
      ...blankPlan('firePeriodName', 'isSimpleName', 'simpleTypeName', 'isSpecialName', 'isNeedSchemeName'),
      workTimes: '["08:00","18:00"]',
      isSpecial: '2',
      isNeedScheme: '1',
    },
    // Each conditional question shares its condition with the `needed` check of the same property
    // further down. Change both together: a check with a wider condition would demand an answer to
    // a question that nobody can see.
    fields: () => [
      heading('项目'),
      ask.project('pages/choose/projectchooselist'),
      ask.cityName,
      ask.areaName,
      ask.pmsCode,
      ask.address,

      heading('作业时间'),

      ask.workDate('不能选择当前日期之前的作业日期'),
      ask.hours,
      ask.noOrYes('是否属于防火期：', 'firePeriod', { when: asksFirePeriod }),

      heading('建设类型与风险'),

      ask.constructionType,
      ask.buildType,
      ask.noOrYes('是否简单改造：', 'isSimple', {
        when: isRenovation,
        // Taking a project empties hidden answers, but switching this answer by hand does not go
        // that way. Without this line, a plan changed from "2" to "1" would still carry the
        // renovation type picked before.
        changed: (plan) => (plan.simpleType = ''),
      }),
      ask.simpleType,
      ask.entry('作业分项风险类型', 'workType', 'work_type', { when: isNoRepair }),
      ask.entry('作业风险类型', 'safetyriskType', 'safetyrisk_type', {
        text: 'safetyriskTypeStr',
        when: isRepair,
      }),
      ask.entry('整治类型', 'repairType', 'repair_type', { text: 'repairTypeStr', when: isRepair }),
      ask.entry('整治内容', 'repairContent', 'repair_content', {
        text: 'repairContentStr',
        when: isRepair,
      }),

      heading('施工班组'),

      ask.chosenUnit,
      ask.leader,
      ask.telephone,

      heading('特种作业与方案'),
      ask.isSpecial,
      ask.isNeedScheme,

      ...ask.people,
    ],
    dictionaries: ['fire_risk', 'check_methods'],
    takeProject: takeBaseProject,
    ownUnit: false,
    authorManages: false,
    cards: cardSets.baseEditable,
    checks: [
      needed('projectName', '请选择项目！'),
      needed('address', '请输入详细地址描述！'),
      needed('workDateTime', '请选择作业日期'),
      needed('firePeriod', '请选择是否属于防火期', asksFirePeriod),
      deadline,
      needed('constructionType', '请选择项目类型'),
      needed('isSimple', '请选择是否属于简单改造', isRenovation),
      needed('simpleType', '请选择简单改造类型', isSimpleRenovation),
      needed('workType', '请选择作业分项风险类型！', isNoRepair),
      needed('safetyriskType', '请选择维护改造作业风险类型', isRepair),
      needed('repairType', '请选择维护改造整治类型', isRepair),
      needed('repairContent', '请选择维护改造整治内容', isRepair),
      unitKnown,
      needed('workerManager', '请选择施工班组长'),
      needed('telephone', '请填写施工班组长电话'),
      mobile('施工班组长电话不正确！'),
      needed('isSpecial', '请选择是否涉及现场作业人员-特种人员'),
      needed('isNeedScheme', '请选择是否需要上传施工方案'),
      noScheme,
      needed('workerId', '请至少选择一条现场作业人员-非特种人员数据'),
      needed('specialId', '请选择所涉及的特种人员', hasSpecialists),
    ],
    confirmsFireRisk: false,
    answersWhenSaved: true,
  },
  detail: {
    title: '每日作业详情',
    rows: [
      { ...planRows.projectName, label: '项目' },
      planRows.cityName,
      planRows.areaName,
      planRows.pmsCode,
      planRows.address,
      ...hourRows,
      planRows.firePeriod,
      ...typeRows,
      ...renovationRows,
      { ...planRows.workType, when: isNoRepair },
      ...crewRows,
      ...flagRows,
    ],
    cards: cardSets.baseRead,
    sendsHoursInWords: true,
    namesOutsiders: true,
  },
  cancel: { title: '取消每日作业' },
}
