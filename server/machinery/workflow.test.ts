/*
 * Checks the seeded processes against the app's page tables, and the rules for completing a step.
 * Requests go straight to `Platform.answer`, without a network. The first test only reads from the
 * shared platform; the second changes tasks and makes a platform of its own.
 */
import { expect, test } from 'vitest'
import { routes } from '../../src/app/routes'
import {
  donePages,
  onComputerOnly,
  openingOf,
  todoPages,
  type TodoTask,
} from '../../src/blocks/workflow/task-pages'
import { everybody, people } from '../blocks/persons/people'
import { createPlatform } from '../index'
import { projects } from '../blocks/projects/projects'
import { workflow } from './workflow'

const platform = await createPlatform()

/**
 * Logs the user in with a fresh token. Handlers are keyed by path alone, so the query is cut off
 * there but stays in the request's URL, from which the fields are read.
 */
async function recordsOf<T>(userId: string, path: string): Promise<T[]> {
  const headers = { 'blade-auth': `bearer ${platform.issueToken(userId)}` }
  const answer = await platform.answer(new Request(`http://here/${path}`, { headers }), path.split('?')[0])
  return ((await answer.json()) as { data: { records: T[] } }).data.records
}

test('every kind of task waits in somebody’s inbox and leads to pages of the app', async () => {
  const tasks: TodoTask[] = []
  for (const { id } of everybody) {
    const ask = <T>(path: string) => recordsOf<T>(id, `blade-flow/work/${path}`)
    for (const project of await ask<{ id: string }>('todo-project-list-v2?size=100'))
      tasks.push(...(await ask<TodoTask>(`todo-list?projectId=${project.id}`)))
  }
  // Each key of the page tables must turn up in some inbox, so a page added for a kind without a
  // seeded open process fails here.
  const kinds = new Set(tasks.map((task) => task.processDefinitionKey))
  expect([...kinds]).toEqual(expect.arrayContaining(Object.keys({ ...todoPages, ...donePages })))
  // A task counts if it opens on a computer only, or names a page that `routes` lacks.
  const leadsNowhere = (task: TodoTask) => {
    const opening = openingOf(task)
    return opening === onComputerOnly || (!!opening.page && !(opening.page in routes))
  }
  // Compares keys instead of a count, so a failure names the kinds concerned.
  expect(tasks.filter(leadsNowhere).map((task) => task.processDefinitionKey)).toEqual([])
  expect(Object.keys(routes)).toEqual(expect.arrayContaining(Object.values(donePages)))
})

test('a step is ended once, by the person who has it, and the next one waits for whom it names', async () => {
  const running = workflow(await createPlatform())
  const { supervisor, chiefSupervisor } = people
  const processInstanceId = running.start('StandReport', {
    by: chiefSupervisor.id,
    project: projects[100].id,
    record: { superScene: supervisor.id },
  })
  // Seeded processes can wait for the same people, so only tasks of this one are kept.
  const waiting = (userId: string) =>
    running.open(userId).filter(({ process }) => process.id === processInstanceId)
  // The prefix `taskUser_` is removed when the variable is written to the record, which leaves the
  // plain id.
  const completion = {
    taskId: waiting(supervisor.id)[0].id,
    processInstanceId,
    flag: 'ok' as const,
    variables: { superChief: `taskUser_${people.projectManager.id}` },
  }

  // Must come while the task is open: an ended task is refused as already handled before its
  // assignee is looked at.
  expect(() => running.complete(chiefSupervisor.id, completion)).toThrow('该任务已转给其他人处理')
  running.complete(supervisor.id, completion)
  expect(() => running.complete(supervisor.id, completion)).toThrow('该任务已处理，请勿重复提交')
  expect(waiting(supervisor.id)).toEqual([])
  expect(waiting(people.projectManager.id)).toHaveLength(1)
  // `start` is the entry written, already ended, when the process begins.
  expect(running.history(processInstanceId).map(({ step }) => step)).toEqual(['start', 'record', 'review'])
})
