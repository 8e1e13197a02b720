import { same } from '@/common/util'

/** An open task, as the tasks of a project list it. */
export interface TodoTask {
  taskId: string
  /** The step where it stands, in words and by its key. */
  taskName: string
  taskDefinitionKey: string
  processInstanceId: string
  /** The kind of the task. */
  processDefinitionKey: string
  processDefinitionName: string
  businessId: string
  category: string
  categoryName: string
  dataStatus: number | string
  projectName: string
  createTime: string
}

/** The page of each kind of task. */
export const todoPages: Record<string, string> = {
  againPlacingKey: 'pages/task/wh/wh_isagainPlacing_handle',
  WhDailyWorkPlan: 'pages/task/wh/wh_dailyworkPlan_handle',
  DailyWorkPlan: 'pages/task/jsgl/js_dailyworkPlan_handle',
  SurveyReport: 'pages/task/surverreport_handle',
  Person: 'pages/task/person_handle',
  DesignReportAccept: 'pages/task/designreportaccept_handle',
  ProjectAiImgReport: 'pages/task/projectaiimgreport_handle',
  ProjectVideoImgReport: 'pages/task/projectvideoimgreport_handle',
  MaterialReport: 'pages/task/materialreport_handle',
  StandReport: 'pages/task/standreport_handle',
  SupervisorReport: 'pages/task/supervisorreport_handle',
  VideoReport: 'pages/task/videoreport1_handle',
  VideoReport2: 'pages/task/videoreport2_handle',
  ConstpersonReport: 'pages/task/constpersonreport_handle',
  SpecialReport: 'pages/task/specialreport_handle',
  ConcealProjectReport: 'pages/task/concealprojectreport_handle',
  flowsupervisionlog: 'pages/task/flowsupervisionlog_handle',
  StandApply: 'pages/task/standapply_handle',
  DepartAccept: 'pages/task/departaccept_handle',
  DailyOpention: 'pages/task/jsgl/js_signin_in_handle',
  DailyWork: 'pages/task/jsgl/js_dailywork_handle',
  EmergencyDailyWork: 'pages/task/jsgl/js_emergencyDailywork_handle',
  DailyWorkAudit: 'pages/task/jsgl/js_dailyworkaudit_handle',
  WhDailyWork: 'pages/task/wh/wh_dailywork_handle',
  WhEmergencyDailyWork: 'pages/task/wh/wh_emergencyDailywork_handle',
  WhDailyOpention: 'pages/task/wh/wh_signin_in_handle',
  WhDailyWorkAudit: 'pages/task/wh/wh_dailyworkaudit_handle',
}

/** The page where a finished task can be read; the other kinds have none. */
export const donePages: Record<string, string> = {
  WhDailyWorkPlan: 'pages/task/wh/wh_dailyworkPlan_handle_detail',
  DailyWorkPlan: 'pages/task/jsgl/js_dailyworkPlan_handle_detail',
  SurveyReport: 'pages/task/surverreport_handle_detail',
  Person: 'pages/task/person_handle_detail',
  DesignReport: 'pages/task/designreport_handle_detail',
  DesignReportAccept: 'pages/task/designreportaccept_handle_detail',
  ProjectAiImgReport: 'pages/task/projectaiimgreport_handle_detail',
  ProjectVideoImgReport: 'pages/task/projectvideoimgreport_handle_detail',
  MaterialReport: 'pages/task/materialreport_handle_detail',
  ConstpersonReport: 'pages/task/constpersonreport_handle_detail',
  SpecialReport: 'pages/task/specialreport_handle_detail',
  StandReport: 'pages/task/standreport_handle_detail',
  SupervisorReport: 'pages/task/supervisorreport_handle_detail',
  flowsupervisionlog: 'pages/task/flowsupervisionlog_handle_detail',
  StandApply: 'pages/task/standapply_handle_detail',
}

/** What a tap on a task does. Where a notice stands beside a page, the page follows when the notice has been closed. */
export interface Opening {
  page?: string
  notice?: string
  toast?: string
  /** The page opens only when the checks before it are done. */
  checked?: true
}

/** Tasks that can't go on here, or not at once; the first that fits decides. */
const exceptions: [fits: (task: TodoTask) => boolean, Opening][] = [
  [
    ({ category, dataStatus, taskName }) =>
      category === 'flow_19' && !same(dataStatus, 4) && taskName?.includes('填写表单'),
    {
      notice: '请现场监理在手机端应用➜分部验收功能结束视频会议',
      page: 'pages/apps/video_departaccept',
    },
  ],
  [
    ({ category, taskName }) =>
      category === 'flow_3' && taskName?.includes('地勘负责人提交地勘计划、地勘报告'),
    { notice: '请使用电脑端代办任务提交地勘报告！' },
  ],
  [({ processDefinitionKey }) => processDefinitionKey === 'DesignReport', { toast: '请登录pc端上传pdf附件' }],
  [
    ({ processDefinitionKey, processDefinitionName }) =>
      processDefinitionKey === 'SupervisorReport' && processDefinitionName === '监理旁站--验收旁站',
    { page: todoPages.SupervisorReport, checked: true },
  ],
  [
    ({ processDefinitionKey, processDefinitionName, taskName }) =>
      processDefinitionKey === 'ConcealProjectReport' &&
      processDefinitionName === '隐蔽工程验收' &&
      taskName === '现场监理填写表单',
    {
      notice: '如无法操作数据，请先在手机端➜应用➜隐蔽工程验收功能下结束视频会议！',
      page: todoPages.ConcealProjectReport,
    },
  ],
]

/** For kinds of tasks that the app doesn't know. */
export const onComputerOnly: Opening = { toast: '手机端不支持处理该任务，请使用电脑端' }

export function openingOf(task: TodoTask): Opening {
  const exception = exceptions.find(([fits]) => fits(task))
  const page = todoPages[task.processDefinitionKey]
  return exception?.[1] ?? (page ? { page } : onComputerOnly)
}

/** What is still missing before an acceptance can be watched, by the answer to the check. */
export const missingChecks: Record<string, string> = {
  '23': '请先完成施工、现场作业人员-特种人员检查,才能进行验收旁站',
  '2': '请先完成现场作业人员-特种人员检查,才能进行验收旁站',
  '3': '请先完成施工人员检查,才能进行验收旁站',
}

/** A step that was missed is excused on a page of its own. */
export function missedStepOf(task: TodoTask): { text: string; page: string } | undefined {
  if (['SupervisorReport', 'StandReport'].includes(task.processDefinitionKey))
    return { text: '旁站错过申请', page: 'pages/task/standreport_miss' }
  if (task.processDefinitionKey === 'SurveyReport' && task.taskDefinitionKey === 'task2')
    return { text: '地勘错过申请', page: 'pages/task/surveyreport_miss' }
  return undefined
}

/** Tasks of one category carry the construction unit in its name: "category--unit". */
export function namesOf({ category, categoryName }: TodoTask): { categoryName: string; constName?: string } {
  const [first, constName] = category === 'flow_10' ? (categoryName ?? '').split('--') : []
  return first && constName !== undefined ? { categoryName: first, constName } : { categoryName }
}
