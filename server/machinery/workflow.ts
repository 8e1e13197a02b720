import { everybody, type Person } from '../blocks/persons/people'
import { refuse, type Family, type Platform } from './platform'
import { projectOf, projects, type Project } from '../blocks/projects/projects'
import { timeText } from './time'

/**
 * The platform's workflow: a process runs on a business record and hands it from person to person.
 *
 * Each file in `flows/` describes one kind of process. A family whose record needs a decision starts the process with
 * that very object:
 *
 *     workflow(platform).start('DailyWorkPlan', { by: userId, project: plan.projectId, record: plan })
 *
 * The variables of a completed step are written into the record itself, with plain ids in place of "taskUser_…", and
 * its `status` follows the steps.
 */

/** A kind of process; its steps stand in the order of the diagram, and it starts with the first. */
export interface Flow {
  /** `processDefinitionKey`, by which the app chooses the page. */
  key: string
  /** `processDefinitionName`; a record can bring a name of its own. */
  name: string
  category: string
  categoryName: string
  steps: Record<string, Step>
  /** The path that tells the records, unless a family takes it over. */
  detail: string
  /** What the detail tells beside the record's own fields. */
  present?: (record: Fields, origin: string) => object
  /** What follows when the last step, which is named, is done. */
  end?: (record: Fields, platform: Platform, step: string, flag?: Completion['flag']) => void
  /** The processes that run from the beginning. */
  seeds: Seed[]
}

export interface Step {
  name: string
  /** The record's status while it waits here. */
  status?: number
  /** The field of the record that holds who decides. */
  who: string
  /** The fields of the record that keep when it was decided, and by whom. */
  signed?: { time: string; name?: string }
  /** What the platform does when the process has come here. */
  entered?: (record: Fields, platform: Platform) => void
  /** The step that follows, by the flag that was sent; '' stands for none. Without a next step the process ends. */
  next?: Partial<Record<'ok' | 'fail' | 'unOk' | '', string>>
}

/** A record as the steps see it. */
export type Fields = Record<string, string | undefined>

interface Start {
  /** Who started it, by id. */
  by: string
  /** The project's id. */
  project: string
  record: object
  /** Where it stands, when not at the first step. */
  step?: string
  name?: string
  at?: Date
}

export interface Seed {
  by: Person
  /** The project's place among all projects. */
  project: number
  record: object
  step?: string
  name?: string
  /** Every step from there on has been agreed to: it stands among the finished tasks. */
  finished?: boolean
}

interface NamedTask {
  taskId: string
  processInstanceId: string
}

/** What the app sends to end a step. */
export interface Completion extends NamedTask {
  flag?: 'ok' | 'fail' | 'unOk'
  comment?: string
  variables?: Record<string, unknown>
}

interface Process {
  id: string
  flow: Flow
  name: string
  project: Project
  record: Fields & { id: string }
  /** The step where it stands, or empty when it has ended. */
  step: string
}

/** One step of a process that somebody has or had to decide. */
export interface Task {
  id: string
  process: Process
  step: string
  assignee: string
  started: Date
  ended?: Date
  comment: string
}

/** What a file in `flows/` exports. */
export const flow =
  (definition: Flow): Family =>
  (platform) =>
    workflow(platform).define(definition)

export const workflow = (platform: Platform): Workflow => platform.state(createWorkflow)

const createWorkflow = (platform: Platform) => new Workflow(platform)

export class Workflow {
  private readonly flows = new Map<string, Flow>()
  private readonly processes: Process[] = []
  private readonly tasks: Task[] = []

  constructor(private readonly platform: Platform) {}

  define(flow: Flow): void {
    this.flows.set(flow.key, flow)
    this.platform.on('GET', flow.detail, ({ fields, origin }) => {
      const process = this.processOf(fields.businessId ?? fields.id)
      if (process && process.flow.detail !== flow.detail) refuse('记录不存在')
      return process ? { ...process.record, ...process.flow.present?.(process.record, origin) } : null
    })
    for (const { by, project, record, finished, ...rest } of flow.seeds) {
      const at = new Date(Date.now() - (this.processes.length + 1) * 47 * 60_000)
      const processId = this.start(flow.key, {
        by: by.id,
        project: projects[project].id,
        record: structuredClone(record),
        at,
        ...rest,
      })
      if (finished) this.finish(processId)
    }
  }

  /** Starts a process on a record and gives it to the person of its first step. */
  start(key: string, { by, project: projectId, record, step, name, at = new Date() }: Start): string {
    const flow = this.flows.get(key)
    const project = projectOf(projectId)
    if (!flow || !project) return refuse('流程未定义')
    const fields = record as Process['record']
    fields.id ??= this.platform.newId()
    fields.createUser ??= by
    fields.projectId ??= project.id
    fields.projectName ??= project.name
    const process = {
      id: this.platform.newId(),
      flow,
      name: name ?? flow.name,
      project,
      record: fields,
      step: '',
    }
    this.processes.unshift(process)
    this.tasks.push({
      id: this.platform.newId(),
      process,
      step: 'start',
      assignee: by,
      started: at,
      ended: at,
      comment: '',
    })
    this.enter(process, step ?? Object.keys(flow.steps)[0], at)
    return process.id
  }

  /** Ends the present step; whoever is named next finds the task in the inbox. */
  complete(userId: string, completion: Completion): void {
    const { flag, comment = '', variables = {} } = completion
    const task = this.openTask(userId, completion)
    const { process } = task
    task.ended = new Date()
    task.comment = comment
    for (const [name, value] of Object.entries(variables)) {
      if (value !== '' && value !== null) process.record[name] = plainId(value)
    }
    const { next, signed } = process.flow.steps[task.step]
    if (signed) process.record[signed.time] = timeText()
    if (signed?.name) process.record[signed.name] = everybody.find(({ id }) => id === userId)?.name
    const follows = next?.[flag ?? '']
    if (follows) return this.enter(process, follows)
    process.step = ''
    process.flow.end?.(process.record, this.platform, task.step, flag)
  }

  /** Gives an open task to a colleague. */
  transfer(userId: string, colleague: string, named: NamedTask): void {
    const task = this.openTask(userId, named)
    if (!everybody.some(({ id }) => id === colleague)) refuse('转派人员不存在')
    task.assignee = colleague
  }

  /** The open tasks of a user, the newest first. */
  open(userId: string): Task[] {
    return newestFirst(this.tasks.filter(({ assignee, ended }) => assignee === userId && !ended))
  }

  /** What a user has decided, the newest first. */
  done(userId: string): Task[] {
    return newestFirst(
      this.tasks.filter(({ assignee, ended, step }) => assignee === userId && ended && step !== 'start'),
    )
  }

  history(processId: string): Task[] {
    return this.tasks.filter(({ process }) => process.id === processId)
  }

  process(id: string): Process | undefined {
    return this.processes.find((process) => process.id === id)
  }

  /** The latest process that runs or ran on this record. */
  processOf(recordId: string): Process | undefined {
    return this.processes.find(({ record }) => record.id === recordId)
  }

  /** The records of all processes of a kind, the newest first. */
  records(key: string): Process['record'][] {
    return this.processes.filter(({ flow }) => flow.key === key).map(({ record }) => record)
  }

  /** Whether a step of this kind is still open in a project. */
  isOpen(key: string, projectId: string): boolean {
    return this.processes.some(
      ({ flow, project, step }) => flow.key === key && project.id === projectId && step,
    )
  }

  private finish(processInstanceId: string): void {
    const task = this.history(processInstanceId).find(({ ended }) => !ended)
    if (!task) return
    this.complete(task.assignee, { taskId: task.id, processInstanceId, flag: 'ok' })
    this.finish(processInstanceId)
  }

  private enter(process: Process, step: string, started = new Date()): void {
    const { status, who, entered } = process.flow.steps[step]
    process.step = step
    if (status) process.record.status = String(status)
    entered?.(process.record, this.platform)
    const assignee = process.record[who] || process.record.createUser || ''
    this.tasks.push({ id: this.platform.newId(), process, step, assignee, started, comment: '' })
  }

  private openTask(userId: string, { taskId, processInstanceId }: NamedTask): Task {
    const task = this.tasks.find(({ id, process }) => id === taskId && process.id === processInstanceId)
    if (!task) return refuse('任务不存在')
    if (task.ended) return refuse('该任务已处理，请勿重复提交')
    if (task.assignee !== userId) return refuse('该任务已转给其他人处理')
    return task
  }
}

const newestFirst = (tasks: Task[]) =>
  tasks.sort((a, b) => Number(b.ended ?? b.started) - Number(a.ended ?? a.started))

/** Users are named as "taskUser_" and their id. */
const plainId = (value: unknown) =>
  (typeof value === 'string' ? value.replace(/^taskUser_/, '') : value) as string | undefined
