/*
 * Goes through the inbox of each person on a fresh platform: a token, the list of projects, then
 * the tasks of each project. Every task that opens a page without a notice has that page's name
 * held against its kind, and the kinds gathered on the way are compared with `donePages` at the
 * end.
 */
import { expect, test } from 'vitest'
import { routes } from '../src/app/routes'
import { donePages, openingOf, type TodoTask } from '../src/features/workflow/routes'
import { everybody } from './people'
import { createPlatform } from './platform'

/** Pages whose names don't follow from the kind of the task. */
const irregular: Record<string, string> = {
  againPlacingKey: 'wh/wh_isagainPlacing',
  SurveyReport: 'surverreport',
  VideoReport: 'videoreport1',
  DailyOpention: 'jsgl/js_signin_in',
  WhDailyOpention: 'wh/wh_signin_in',
}

/**
 * Cuts off `pages/task/` and the `_handle` ending, then drops underscores and ignores case: for a
 * kind `FooBar`, `jsgl/js_foo_bar` passes. A page of another shape leaves an empty name, which
 * fails.
 */
function expectPageOf(kind: string, page: string) {
  const name = page.match(/^pages\/task\/(.+)_handle(_detail)?$/)?.[1] ?? ''
  if (irregular[kind]) expect(name).toBe(irregular[kind])
  else expect(name.replaceAll('_', '')).toMatch(new RegExp(`^(jsgl/js|wh/)?${kind}$`, 'i'))
  expect(Object.keys(routes)).toContain(page)
}

test('every kind of task waits in somebody’s inbox and opens its own page', async () => {
  const platform = await createPlatform()
  const kinds = new Set<string>()
  for (const { id } of everybody) {
    const token = platform.issueToken(id)
    const ask = async <T>(path: string) => {
      const headers = { 'blade-auth': `bearer ${token}` }
      const answer = await platform.answer(
        new Request(`http://here/${path}`, { headers }),
        path.split('?')[0],
      )
      return ((await answer.json()) as { data: { records: T[] } }).data.records
    }
    for (const project of await ask<{ id: string }>('blade-flow/work/todo-project-list-v2?size=100')) {
      for (const task of await ask<TodoTask>(`blade-flow/work/todo-list?projectId=${project.id}`)) {
        const { page, notice } = openingOf(task)
        if (page && !notice) expectPageOf(task.processDefinitionKey, page)
        kinds.add(task.processDefinitionKey)
      }
    }
  }
  // An exact count: a kind gained or lost in the inboxes fails here until the number follows.
  expect(kinds.size).toBe(28)
  expect([...kinds]).toEqual(expect.arrayContaining(Object.keys(donePages)))
  for (const [kind, page] of Object.entries(donePages)) expectPageOf(kind, page)
})
