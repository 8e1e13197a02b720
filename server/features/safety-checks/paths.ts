/*
 * Runs safety checks from their assignment to the count a project shows. A check is first
 * submitted with its inspector's details and gets an id; the item list and the submission of
 * results both need that id. Submitting the results closes the check and moves the counters of its
 * assignment. The checks live in a map made once per call of safetyChecks.
 */
import { projectOf, projects } from '../../blocks/projects/projects'
import { pageOf, refuse, type Platform } from '../../machinery/platform'
import { itemNames } from './items'

interface Check {
  id: string
  /**
   * Matched with the id of an assignment when the results come in.
   */
  sourceId: string
  projectId: string
  checkName: string
  checkPic: string
  /**
   * Unset until the results are submitted; from then on the check can't be submitted again.
   */
  done?: boolean
}

/** Checks that are assigned by number or by project, those carried out, and what a project has filed so far. */
export default function safetyChecks(platform: Platform): void {
  const assignments = makeAssignments(platform)
  const checks = new Map<string, Check>()
  const checkOf = (id = '') => checks.get(id) ?? refuse('检查任务不存在')

  platform.on('GET', 'scene/safecheck/list', ({ fields }) =>
    pageOf(
      assignments.filter(
        ({ taskType, name, checkDesc }) =>
          String(taskType) === fields.taskType &&
          name.includes(fields.name) &&
          checkDesc.includes(fields.checkDesc),
      ),
      fields,
    ),
  )

  platform.on('POST', 'report/safechecktask/submit', ({ body }) => {
    const check = body as Check
    if (!check.checkName || !check.checkPic) refuse('检查人信息不完整')
    // Only a body with an id is looked up: it must belong to a known check that is still open.
    // Without an id a new check begins.
    if (check.id && checkOf(check.id).done) refuse('该检查已提交')
    const id = check.id || platform.newId()
    // Keeping the id replaces the earlier entry, so details can be sent again before the results
    // are in.
    checks.set(id, { ...check, id })
    return { id }
  })

  platform.on('GET', 'system/safecheckenum/enumList', ({ fields: { id, qualityLevel } }) => {
    checkOf(id)
    return itemNames[qualityLevel].map((name, place) => ({
      id: `14603000000000000${qualityLevel}${place}`,
      name,
      qualityLevel,
      checkResult: '未检查',
      pickNum: -1,
      checkData: '',
      picPath: '',
    }))
  })

  platform.on('POST', 'report/safecheckdetail/submit', ({ body }) => {
    // The first item names the check for the whole list. An empty list gives no id, and checkOf
    // then refuses.
    const check = checkOf((body as { taskId: string }[])[0]?.taskId)
    if (check.done) refuse('该检查已提交')
    check.done = true
    const assignment = assignments.find(({ id }) => id === check.sourceId)
    // A check without a matching assignment is still done and counts for its project; there are
    // just no counters to move.
    if (assignment) {
      // Both counters move together so that they keep adding up to taskNum: 3 done and 2 left of 5
      // become 4 and 1. At 0 left the assignment turns finished.
      assignment.finishNum += 1
      assignment.leftNum -= 1
      if (assignment.leftNum <= 0) assignment.finishFlag = 2
    }
    return true
  })

  platform.on('GET', 'report/projectstatus/detailByProjectId', ({ fields: { projectId } }) => {
    if (!projectOf(projectId)) refuse('项目不存在')
    // Counts only checks with submitted results; those merely begun are left out.
    const filed = [...checks.values()].filter((check) => check.done && check.projectId === projectId).length
    return {
      surveyDesc: '已提交',
      designDesc: '已传阅',
      materialDesc: '3',
      specialDesc: '未涉及',
      constDesc: '2',
      superDesc: '未提交',
      safeCheckTask: filed ? String(filed) : '未提交',
    }
  })
}

/** Of each kind, the last assignment is finished. */
function makeAssignments(platform: Platform) {
  const byNumber = ['汛期基坑与边坡专项检查', '登高作业防护抽查', '节前消防安全检查']
  const byProject = ['塔体吊装前安全条件核查', '基础浇筑质量检查', '临时用电检查']
  const assignment = (checkDesc: string, place: number, taskNum: number, finishNum: number) => ({
    id: platform.newId(),
    checkDesc,
    taskTime: `2026-05-${30 - place * 5} 18:00:00`,
    createTime: `2026-04-${28 - place} 09:00:00`,
    taskNum,
    finishNum,
    leftNum: taskNum - finishNum,
    finishFlag: finishNum < taskNum ? 1 : 2,
  })
  // The numbered assignments have 1, 3 and 5 of 5 checks done, those by project 0, 0 and 1 of 1,
  // so finishFlag 2 falls on the last of each group.
  return [
    ...byNumber.map((text, place) => ({
      ...assignment(text, place, 5, 1 + place * 2),
      taskType: 2,
      name: '',
      projectId: '',
    })),
    ...byProject.map((text, place) => {
      // Skips the first project: the three assignments go to projects 1, 2 and 3.
      const { id, name } = projects[place + 1]
      return { ...assignment(text, place, 1, place < 2 ? 0 : 1), taskType: 1, name, projectId: id }
    }),
  ]
}
