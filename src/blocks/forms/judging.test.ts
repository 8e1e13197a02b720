import { afterEach, expect, test } from 'vitest'
import { markOf } from '@/common/capture-marks'
import { addForm, eachRow, firstProblem, needed, passes, type Check } from '@/common/checks'
import { answers, choice, rows, text, type Field } from './fields'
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
  const workers = Array.from({ length: 20 }, (_, place) => ({
    name: `${place}`,
    role: place < 19 ? '登高' : role,
  }))
  const crew = { isLarge, workers }
  const form = openForm(() => [{ record: crew, fields: ofCrew }])
  close = addForm(form)
  expect(firstProblem(crew, checks)?.text).toBe(problem)

  workers[19].name = '欧阳上官明'
  expect(form.refusals()).toMatchObject(
    isLarge ? [{ text: '姓名不能超过4个字', at: 'name', row: workers[19] }] : [],
  )
})

test('a capture without a link holds up the requests that carry it, under whatever name', () => {
  const site = { name: '白沙村北', photo: `/a.jpg,${markOf({ id: crypto.randomUUID() })}` }
  close = addForm(openForm(() => [{ record: site, fields: [text('照片', 'photo')] }]))
  expect(passes(site, [], () => ({ photo: site.photo }))).toBe(false)
  expect(passes(site, [], () => ({ detail: JSON.stringify([{ imgPath: site.photo }]) }))).toBe(false)
  expect(passes(site, [], () => ({ comment: site.name }))).toBe(true)
})
