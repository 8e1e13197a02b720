/*
 * Checks how a listed task is turned into what its user sees: the opening that a tap leads to, the
 * excuse for a missed step, and the names held in its category. Each case builds a partial task
 * through one helper and compares the whole result, so an extra notice or page fails as well as a
 * wrong one.
 */
import { expect, test } from 'vitest'
import { missedStepOf, namesOf, onComputerOnly, openingOf, type TodoTask } from './task-pages'

/**
 * The cast lets a case leave out fields such as `dataStatus`, which are then undefined. `rest` is
 * spread last, so a case's own values replace the empty names.
 */
const taskOf = (processDefinitionKey: string, rest: Partial<TodoTask> = {}) =>
  ({
    processDefinitionKey,
    processDefinitionName: '',
    taskName: '',
    category: '',
    categoryName: '',
    ...rest,
  }) as TodoTask

const meetingFirst = {
  notice: '请现场监理在手机端应用➜分部验收功能结束视频会议',
  page: 'pages/apps/video_departaccept',
}
const onComputer = { notice: '请使用电脑端代办任务提交地勘报告！' }
const survey = { category: 'flow_3', taskName: '地勘负责人提交地勘计划、地勘报告' }
const form = { category: 'flow_19', taskName: '现场监理填写表单' }
const concealed = { processDefinitionName: '隐蔽工程验收', taskName: '现场监理填写表单' }

// Exceptions go before the page table: `survey` gives the computer notice even for an unknown
// kind. A `dataStatus` of '4' has to count like the number 4, and an empty task name misses the
// meeting rule, so both get the plain page.
test.each([
  ['DepartAccept', { ...form, dataStatus: 2 }, meetingFirst],
  ['DepartAccept', { ...form, dataStatus: '4' }, { page: 'pages/task/departaccept_handle' }],
  ['DepartAccept', { category: 'flow_19', dataStatus: 1 }, { page: 'pages/task/departaccept_handle' }],
  ['SurveyReport', survey, onComputer],
  ['unheard-of', survey, onComputer],
  ['SurveyReport', { category: 'flow_3' }, { page: 'pages/task/surverreport_handle' }],
  ['DesignReport', {}, { toast: '请登录pc端上传pdf附件' }],
  [
    'SupervisorReport',
    { processDefinitionName: '监理旁站--验收旁站' },
    { page: 'pages/task/supervisorreport_handle', checked: true },
  ],
  [
    'SupervisorReport',
    { processDefinitionName: '监理旁站--塔身旁站' },
    { page: 'pages/task/supervisorreport_handle' },
  ],
  [
    'ConcealProjectReport',
    concealed,
    {
      notice: '如无法操作数据，请先在手机端➜应用➜隐蔽工程验收功能下结束视频会议！',
      page: 'pages/task/concealprojectreport_handle',
    },
  ],
  [
    'ConcealProjectReport',
    { ...concealed, taskName: '选择参会人员' },
    { page: 'pages/task/concealprojectreport_handle' },
  ],
  ['unheard-of', {}, onComputerOnly],
])('a tap on %s with %o', (kind, fields, opening) => {
  expect(openingOf(taskOf(kind, fields))).toEqual(opening)
})

test('a missed side-station and a missed survey can be excused', () => {
  // Results keep this order; only `task2` of a survey has an excuse, so `task3` gives undefined.
  const buttons = [
    taskOf('SupervisorReport'),
    taskOf('StandReport'),
    taskOf('SurveyReport', { taskDefinitionKey: 'task2' }),
    taskOf('SurveyReport', { taskDefinitionKey: 'task3' }),
    taskOf('StandApply'),
  ].map(missedStepOf)
  const stand = { text: '旁站错过申请', page: 'pages/task/standreport_miss' }
  const soil = { text: '地勘错过申请', page: 'pages/task/surveyreport_miss' }
  expect(buttons).toEqual([stand, stand, soil, undefined, undefined])
})

// Splitting at "--" gives three parts in the first row, and the third is dropped. In the second
// row the first part is empty, so the name stays whole.
test.each([
  ['flow_10', '施工人员检查--恒筑通信--二标段', { categoryName: '施工人员检查', constName: '恒筑通信' }],
  ['flow_10', '--恒筑通信', { categoryName: '--恒筑通信' }],
  ['flow_10', '施工人员检查', { categoryName: '施工人员检查' }],
  ['flow_20', '监理旁站--基础旁站', { categoryName: '监理旁站--基础旁站' }],
])('the names in a category of %s: %s', (category, categoryName, names) => {
  expect(namesOf(taskOf('', { category, categoryName }))).toEqual(names)
})
