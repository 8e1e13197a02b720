/*
 * Opens forms with openForm, registers them through addForm, and then asks the shared checks what
 * they make of plain records. No component is mounted and no page is passed, so verdicts come from
 * the field definitions and the current values of the records. The cases cover rows inside a
 * record, a pick whose options are stale, empty or missing, and captures that still wait for a
 * link.
 */
import { afterEach, expect, test } from 'vitest'
import { markOf } from '@/common/capture-marks'
import { addForm, eachRow, firstProblem, needed, passes, type Check } from '@/common/checks'
import { answers, choice, pick, rows, text, type Field, type Option } from './fields'
import { choiceIn, type List } from './fields/judgements'
import { openForm } from './judging'

interface Worker {
  name: string
  role: string
}
interface Crew {
  isLarge: boolean
  workers: Worker[]
}

const ofWorker: Field<Worker>[] = [
  text('姓名', 'name', { limit: 4 }),
  choice('工种', 'role', answers('登高', '电工')),
]
const ofCrew: Field<Crew>[] = [
  rows<Crew, Worker>('workers', {
    when: ({ isLarge }) => isLarge,
    caption: ({ name }) => name,
    fields: ofWorker,
  }),
]
const checks: Check<Crew>[] = [
  eachRow(
    ({ workers }) => workers,
    (_, number) => [needed('name', `第${number}人姓名`), needed('role', `第${number}人工种`)],
  ),
]

/**
 * Holds what addForm returned last, so that no form of one test judges records in the next.
 */
let close = () => {}
afterEach(() => close())

test.each([
  ['电工', true, undefined],
  ['', true, '第20人工种'],
  // The platform may have brought an answer that isn't offered any more.
  ['木工', true, '第20人工种'],
  // Nobody is asked about a row that the form leaves out.
  ['木工', false, undefined],
])('a row that was never drawn objects: %s', (role, isLarge, problem) => {
  // Places count from 0 but the messages from 1: place 19 holds the role under test and is named
  // 第20人.
  const workers = Array.from({ length: 20 }, (_, place) => ({
    name: `${place}`,
    role: place < 19 ? '登高' : role,
  }))
  const crew = { isLarge, workers }
  const form = openForm(() => [{ record: crew, fields: ofCrew }])
  close = addForm(form)
  expect(firstProblem(crew, checks)?.text).toBe(problem)

  // Five characters against a limit of 4. The form is already open, but refusals() reads the rows
  // anew with each call. The array must match in length too, so an unoffered role may add no
  // refusal.
  workers[19].name = '欧阳上官明'
  expect(form.refusals()).toMatchObject(
    isLarge ? [{ text: '姓名不能超过4个字', at: 'name', row: workers[19] }] : [],
  )
})

test.each<[string, Option[] | undefined, shown: string, problem?: string]>([
  ['7', answers(['7', '林悦']), '林悦'],
  ['7', answers(['8', '吴昊']), '', '请重新选择审核人'],
  // Where there is nobody else to choose, what the record holds counts, and no bare id shows.
  ['7', [], '已选择'],
  ['7', undefined, '已选择'],
  ['', [], '', '请选择审核人'],
])('a reviewer %s of %o shows as "%s"', (reviewer, offered, shown, problem) => {
  const plan = { reviewer }
  const field = pick<typeof plan>('审核人', 'reviewer', () => offered)
  close = addForm(openForm(() => [{ record: plan, fields: [field] }]))
  expect(firstProblem(plan, [needed('reviewer', '请选择审核人')])?.text).toBe(problem)
  expect(choiceIn(plan, field as List, offered).text).toBe(shown)
})

test('a capture without a link holds up the requests that carry it, under whatever name', () => {
  // The fresh id belongs to no known upload, so the mark counts as waiting beside the finished
  // link.
  const site = { name: '白沙村北', photo: `/a.jpg,${markOf({ id: crypto.randomUUID() })}` }
  close = addForm(openForm(() => [{ record: site, fields: [text('照片', 'photo')] }]))
  expect(passes(site, [], () => ({ photo: site.photo }))).toBe(false)
  expect(passes(site, [], () => ({ detail: JSON.stringify([{ imgPath: site.photo }]) }))).toBe(false)
  // The form still holds the mark, but this request doesn't carry it and may go.
  expect(passes(site, [], () => ({ comment: site.name }))).toBe(true)
})
