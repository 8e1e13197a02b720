/*
 * Serves the plans of a day's work, with the same routes registered for each line under its own
 * path. A submitted plan joins the line's list and then either starts its review or, on a line
 * without one, begins work at once. A cancellation marks the plan and starts a second process.
 * Lists and details tell the plans through `tellPlan`, and details add what the running process
 * presents.
 */
import { personsOf, specialists, userRecord, workers } from '../../blocks/persons/directory'
import { everybody } from '../../blocks/persons/people'
import { numberedPageOf, refuse, type Platform } from '../../machinery/platform'
import { plansOf, samplePlan, tellPlan, type PlanLine, type StoredPlan } from './plans'
import { projectOf, projects } from '../../blocks/projects/projects'
import { beginWork } from '../sign-ins/signins'
import { timeText } from '../../machinery/time'
import { workflow } from '../../machinery/workflow'

interface Line {
  path: string
  list: string
  /** The process that reviews a new plan. On the oldest line, work may begin at once. */
  review?: string
  /**
   * Key of the process that decides on a cancellation; `js` and `base` share one.
   */
  cancellation: string
}

const lines: Record<PlanLine, Line> = {
  js: {
    path: 'orvex/js/dailywork',
    list: 'appQuickList',
    review: 'DailyWorkPlan',
    cancellation: 'DailyWork',
  },
  wh: {
    path: 'orvex/wh/dailywork',
    list: 'appQuickList',
    review: 'WhDailyWorkPlan',
    cancellation: 'WhDailyWork',
  },
  base: { path: 'orvex/dailywork', list: 'list', cancellation: 'DailyWork' },
}

/** The plans of a day's work on the three lines, from the form to the cancellation. */
export default function plans(platform: Platform): void {
  const running = workflow(platform)
  const personOf = (userId: string) => everybody.find(({ id }) => id === userId)
  // Decides both the answer of `getAddPer` and whether a submit is accepted, so the two can't
  // disagree.
  const mayFile = (userId: string) => personOf(userId)?.party === 'construction'

  for (const [line, { path, list, review, cancellation }] of Object.entries(lines) as [PlanLine, Line][]) {
    const all = plansOf(platform, line)
    // Looks among the line's filed plans first and then for a process with this id; with neither,
    // the request is refused.
    const planOf = (id: string): StoredPlan => {
      const filed = all.find((plan) => plan.id === id)
      if (filed) return filed
      // Some reviews run on plans that nobody has filed: what their records lack is made up.
      const { project, record } = running.processOf(id) ?? refuse('作业计划不存在')
      // The record is spread last, so its fields win over the sample's. This is a new object that
      // isn't in `all`.
      return { ...samplePlan(project.id), ...record }
    }

    platform.on('POST', `${path}/getAddPer`, ({ userId }) => ({ hasAddPermiss: mayFile(userId) ? 1 : 0 }))

    platform.on('GET', `${path}/${list}`, ({ fields }) => {
      // Name and date are joined into one text, so a single search field finds either:
      // '2026-04-28' matches the plans of that day.
      const found = all.filter(({ projectName, workDateTime }) =>
        `${projectName} ${workDateTime}`.includes(fields.projectName),
      )
      return numberedPageOf(
        found.map((plan) => tellPlan(line, plan)),
        fields,
      )
    })

    platform.on('GET', `${path}/detail`, ({ fields, origin }) => {
      const plan = planOf(fields.id)
      const present = running.processOf(plan.id)?.flow.present
      // A plan without a process or without `present` shows just its own fields. For a new plan
      // under review, `present` adds `qypersonList`, the managers to choose from.
      return { ...tellPlan(line, plan), ...present?.(plan, origin) }
    })

    platform.on('GET', `${path}/workAndSigninDetail`, ({ fields, origin }) => {
      const plan = planOf(fields.id)
      return {
        ...tellPlan(line, plan),
        consters: personsOf(everybody.map(userRecord), plan.constId, origin),
        specialers: personsOf(specialists, plan.specialId, origin),
        workers: personsOf(workers, plan.workerId, origin),
      }
    })

    platform.on('POST', `${path}/submit`, ({ userId, body }) => {
      if (!mayFile(userId)) refuse('没有填报权限')
      const filed = body as StoredPlan
      // Checks come before the plan is built, so a refused form leaves the list untouched.
      if (!filed.projectId || !filed.workDateTime) refuse('作业计划不完整')
      const project = projectOf(filed.projectId ?? '')
      // The order of the spread matters: the project's supervisor is only a default that the form
      // may replace, while id, creation time, creator and `isCancel` are set here whatever the
      // form says.
      const plan = {
        auditCauseUser: project?.superScene,
        auditCauseUserName: project?.superSceneName,
        ...filed,
        id: platform.newId(),
        isCancel: '0',
        createTime: timeText(),
        createUser: userId,
      }
      all.unshift(plan)
      if (review) running.start(review, { by: userId, project: filed.projectId ?? '', record: plan })
      else beginWork(platform, plan)
      return true
    })

    platform.on('POST', `${path}/start-process`, ({ userId, body }) => {
      const { id, causeType, causeReason } = body as StoredPlan
      const plan = planOf(id)
      // Needs the role `constadmin` and `isCancel` at '0'. Since a request sets it to '1' below, a
      // filed plan can't be cancelled twice at once; a refused cancellation sets it back to '0'.
      if (personOf(userId)?.roleCode !== 'constadmin' || plan.isCancel !== '0') refuse('该作业计划不能取消')
      // Without a reviewer nobody could decide, so this answers with `success` false before the
      // plan is changed.
      if (!plan.auditCauseUser) return { success: false }
      Object.assign(plan, { causeType, causeReason, isCancel: '1' })
      running.start(cancellation, { by: userId, project: plan.projectId ?? '', record: plan })
      return { success: true }
    })
  }

  // A person on the plan was not who they should have been.
  platform.on('GET', 'orvex/js/dailywork/dailyWorkCancel', ({ fields }) => {
    // Cancels directly, without a review, and leaves the same status '5' as an approved
    // cancellation.
    const plan = plansOf(platform, 'js').find(({ id }) => id === fields.dailyWorkId)
    Object.assign(plan ?? refuse('作业计划不存在'), {
      status: '5',
      isCancel: '1',
      failureReasons: '人员认证未通过',
    })
  })

  platform.on('GET', 'orvex/js/dailywork/getSuperSenceList', ({ fields }) =>
    everybody.filter(({ deptId }) => deptId === fields.supervision).map(({ id, name }) => ({ id, name })),
  )

  // Each district has one transmission node.
  platform.on('GET', 'system/oltlibrary/detailcode', ({ fields }) => {
    // The id is the district's name, and the first project there supplies the code; a district
    // without projects yields undefined.
    const site = projects.find(({ areaName }) => areaName === fields.id)
    return site && { stationCode: site.stationCode }
  })
}
