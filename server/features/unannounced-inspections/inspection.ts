/*
 * Makes the inspection data that the site paths and the remote paths both build on. Four fixed
 * items become records, and a second list holds the same items with verdicts. `checkOf` lays one
 * of the two lists, as JSON text, beside the task's data for a project. `matches` and `itemsSent`
 * serve the paths afterwards: one filters lists, the other takes the edited items out of a request
 * body.
 */
import { seededPicture } from '../../blocks/media/pictures'
import { people } from '../../blocks/persons/people'
import type { Project } from '../../blocks/projects/projects'

/** The one unannounced inspection that is under way. */
export const inspector = people.safetySpecialist
export const inspected = people.projectManager

const taskName = '2026年二季度云汀市安全质量飞行检查'

/**
 * Rows are read by position, so the order of the five texts matters. The ids count from 9001 to
 * 9004.
 */
const items = [
  ['安全管理', '违章作业', '登高作业防护', 'A类', '登高人员持证上岗，正确佩戴安全帽和双钩安全带'],
  ['安全管理', '装置违章', '临时用电', 'B类', '配电箱有漏电保护，线缆无破损、不拖地'],
  ['工程质量', '工艺缺陷', '防雷接地', 'A类', '接地电阻不大于10Ω，焊接处已做防腐处理'],
  ['现场管理', '管理违章', '围挡与警示', 'C类', '作业区设有围挡和警示标志，材料堆放整齐'],
].map(([flightTypeName, weizhanTypeName, checkName, checkLevelName, checkContent], index) => ({
  flightContentId: String(9001 + index),
  flightTypeName,
  weizhanTypeName,
  checkName,
  checkLevelName,
  checkContent,
  checkResult: '',
  rectifyImgBeore: '',
  rectifyImgBeoreRemark: '',
  explainPhoto: '',
  explainRemark: '',
}))

/**
 * Keyed by position in `items`, from 0: 1 is 临时用电 and 3 is 围挡与警示. A position without an entry
 * passes.
 */
const faults: Record<number, string> = { 1: '配电箱未装漏电保护器', 3: '基坑东侧未设围挡' }

/**
 * Spreading `undefined` adds nothing, so items that pass keep their empty picture and remark.
 */
const judgedItems = items.map((item, index) => ({
  ...item,
  checkResult: faults[index] ? '不合格' : '合格',
  ...(faults[index] && { rectifyImgBeore: seededPicture(index), rectifyImgBeoreRemark: faults[index] }),
}))

/** What a check of this site begins with, or holds when it is done. */
export const checkOf = ({ cityNameStr: cityName, areaNameStr: areaName }: Project, isDone: boolean) => ({
  taskName,
  cityName,
  areaName,
  checkResultJson: JSON.stringify(isDone ? judgedItems : items),
  flightTaskVO: {
    taskName,
    taskCode: 'FJ-2026-0412',
    cityName,
    areaName,
    beginDate: '2026-04-20',
    endDate: '2026-05-20',
    planGroupLeaderName: inspector.name,
    groupMemberName: `${people.chiefSupervisor.name},${people.supervisor.name}`,
    remoteAuditLeaderName: people.provinceReviewer.name,
    areaDirectorName: people.areaManager.name,
  },
})

type Searched = Record<'taskName' | 'projectName' | 'projectCode', string>

/**
 * Without keywords everything matches, since any text includes the empty one.
 */
export const matches = ({ taskName, projectName, projectCode }: Searched, keywords = '') =>
  `${taskName} ${projectName} ${projectCode}`.includes(keywords)

/**
 * Hands the JSON text on unparsed; the cast checks nothing.
 */
export const itemsSent = (body: unknown) => (body as { checkResultJson: string }).checkResultJson
