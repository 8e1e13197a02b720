import { drawProcess } from '../../machinery/diagram'
import { everybody, nameOf } from '../persons/people'
import { numberedPageOf, pageOf, type Platform } from '../../machinery/platform'
import type { Project } from '../projects/projects'
import { timeText } from '../../machinery/time'
import { workflow, type Completion, type Task } from '../../machinery/workflow'

/** Families whose work waits outside the workflow add here what tells a user's cards. */
export const otherInboxCards = (): ((userId: string) => { name: string; fType: string }[])[] => []

/** The inbox, and what every page of a task asks for. */
export default function inbox(platform: Platform): void {
  const running = workflow(platform)

  platform.on('GET', 'blade-flow/work/todo-project-list-v2', ({ userId, fields }) => {
    // Keyed by the project object, so several tasks of one project make one card. The first task
    // met sets its time, and the map keeps the order in which projects were met.
    const waiting = new Map<Project, Date>()
    for (const task of running.open(userId)) {
      const { project } = task.process
      if (inNamedProject(task, fields) && !waiting.has(project)) waiting.set(project, task.started)
    }
    const projects = Array.from(waiting, ([project, started]) => ({
      id: project.id,
      name: project.name,
      projectCode: project.projectCode,
      cityNameStr: project.cityNameStr,
      areaNameStr: project.areaNameStr,
      year: project.year,
      fType: '',
      creatTime: timeText(started),
    }))
    // Cards from outside the workflow are asked for anew at each request and obey the same name
    // search. They come after the projects, and paging happens only once both are joined, so that
    // page sizes and totals cover both.
    const others = platform
      .state(otherInboxCards)
      .flatMap((cardsOf) => cardsOf(userId))
      .filter(({ name }) => name.includes(fields.projectName ?? ''))
    return pageOf([...projects, ...others], fields)
  })

  platform.on('GET', 'blade-flow/work/todo-list', ({ userId, fields }) => {
    const tasks = running.open(userId).filter((task) => inNamedProject(task, fields))
    // Without a `projectId` no task matches and the list is empty; the name search only narrows it
    // further.
    return { records: tasks.filter(({ process }) => process.project.id === fields.projectId).map(taskRecord) }
  })

  platform.on('GET', 'blade-flow/work/done-list', ({ userId, fields }) =>
    numberedPageOf(
      running
        .done(userId)
        .filter((task) => inNamedProject(task, fields))
        .map(taskRecord),
      fields,
    ),
  )

  platform.on('POST', 'blade-flow/work/complete-task', ({ userId, body }) =>
    running.complete(userId, body as Completion),
  )

  platform.on('POST', 'blade-flow/work/transfer-task', ({ userId, fields }) => {
    const { taskId, processInstanceId } = fields
    // The first user is the one who asks, the second, from the fields, the one who is to take over
    // the task.
    running.transfer(userId, fields.userId, { taskId, processInstanceId })
  })

  platform.on('GET', 'blade-user/choosepage', ({ fields }) => ({
    records: everybody.filter(({ deptId }) => deptId === fields.deptId).map(({ id, name }) => ({ id, name })),
  }))

  /** Which checks of the people on site are still missing before an acceptance. */
  platform.on('POST', 'blade-flow/work/pre-task', ({ fields }) => {
    const missing = [
      running.isOpen('SpecialReport', fields.projectId) ? '2' : '',
      running.isOpen('ConstpersonReport', fields.projectId) ? '3' : '',
    ]
    // The digits are joined: "23" when both reports are open, "2" or "3" for one of them, and "1"
    // when nothing is missing.
    return missing.join('') || '1'
  })

  platform.on('GET', 'blade-flow/process/history-flow-list', ({ fields }) =>
    running.history(fields.processInstanceId).map((task) => ({
      id: task.id,
      assigneeName: nameOf(task.assignee),
      createTime: timeText(task.started),
      historyActivityName: stepName(task),
      historyActivityDurationTime: task.ended ? durationText(task.started, task.ended) : '',
      comment: task.comment,
      endTime: task.ended ? timeText(task.ended) : '',
    })),
  )

  // The app shows this as a plain image, which brings no token.
  platform.onOpen('GET', 'blade-flow/process/diagram-view', ({ fields }) => {
    const process = running.process(fields.processInstanceId)
    // An unknown process has no steps, so the diagram is drawn from an empty list instead of
    // failing.
    const steps = Object.entries(process?.flow.steps ?? {})
    return drawProcess(steps.map(([step, { name }]) => ({ name, present: step === process?.step })))
  })
}

const inNamedProject = ({ process }: Task, { projectName = '' }: Record<string, string>) =>
  process.project.name.includes(projectName)

/**
 * A task whose step is not among the steps of its flow is shown as the start of the process.
 */
const stepName = ({ process, step }: Task) => process.flow.steps[step]?.name ?? '发起流程'

/**
 * What the lists of open and of finished tasks both show. `taskDefinitionKey` is the key of the
 * step, while `taskName` is its readable name.
 */
function taskRecord(task: Task) {
  const { id, process, step, started } = task
  const { flow, record, project } = process
  return {
    taskId: id,
    taskName: stepName(task),
    taskDefinitionKey: step,
    processInstanceId: process.id,
    processDefinitionKey: flow.key,
    processDefinitionName: process.name,
    businessId: record.id,
    category: flow.category,
    categoryName: flow.categoryName,
    dataStatus: record.status,
    projectName: project.name,
    createTime: timeText(started),
  }
}

/**
 * Whole minutes only, with parts that are zero left out. 1500 minutes give 1 day, 25 % 24 = 1 hour
 * and 0 minutes, so "1天1小时". When all three are zero, the text says that it took less than a
 * minute.
 */
function durationText(from: Date, until: Date): string {
  const minutes = Math.floor((Number(until) - Number(from)) / 60_000)
  const parts = [
    [Math.floor(minutes / 1440), '天'],
    [Math.floor(minutes / 60) % 24, '小时'],
    [minutes % 60, '分钟'],
  ] as const
  return parts.map(([count, unit]) => (count ? `${count}${unit}` : '')).join('') || '1分钟内'
}
