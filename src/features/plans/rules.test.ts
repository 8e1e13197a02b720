/*
 * Pins the borders of the fire-period rules and the reading of a plan's hours. The rules get their
 * day or moment as an argument, so each case states its own time and shares no clock with the
 * others.
 */
import { expect, test, vi } from 'vitest'
import { spokenHours } from './plan'
import { deadlineProblem, fireNotice, isFirePeriod, warningProblem } from './rules'

// An empty module is enough, since no rule tested here asks for the current time.
vi.mock('@/platform/clock', () => ({}))

test('forest sites are in the fire period from January to May', () => {
  const months = Array.from({ length: 12 }, (_, month) => isFirePeriod('2', new Date(2026, month, 1)))
  expect(months).toEqual([true, true, true, true, true, ...Array<boolean>(7).fill(false)])
  // Months count from 0, so this is the last minute of 31 May.
  expect(isFirePeriod('2', new Date(2026, 4, 31, 23, 59))).toBe(true)
  expect(isFirePeriod('1', new Date(2026, 0, 1))).toBe(false)
})

// Days are counted by date: before 13:00 one day ahead is enough, from 13:00 two are needed.
test.each([
  ['12:59', '2026-05-01', '只能提交今天之后'],
  ['12:59', '2026-05-02', undefined],
  ['13:00', '2026-05-01', '请选择计划时间为明天之后'],
  ['13:00', '2026-05-02', '请选择计划时间为明天之后'],
  ['13:00', '2026-05-03', undefined],
  ['23:59', '2026-05-03', undefined],
])('on 2026-05-01 at %s a fire-period plan for %s is refused with: %s', (time, workDate, text) => {
  const problem = deadlineProblem(workDate, new Date(`2026-05-01T${time}`))
  if (text) expect(problem).toContain(text)
  else expect(problem).toBeUndefined()
})

// An empty or unknown class has no entry in the table and refuses nothing.
test.each([
  ['1', '1', '中高风险区'],
  ['1', '2', '中高风险区'],
  ['2', '2', '中高风险区'],
  ['2', '3', undefined],
  ['3', '1', '低风险区'],
  ['3', '2', undefined],
  ['', '1', undefined],
  ['9', '1', undefined],
])('fire risk "%s" under warning level "%s" is refused with: %s', (fireRisk, warningLevel, text) => {
  const problem = warningProblem({ fireRisk, warningLevel })
  if (text) expect(problem).toContain(`当前属于防火期${text}`)
  else expect(problem).toBeUndefined()
})

test('the notice names the class of the district, low when it has none', () => {
  // The notice quotes a second phrase further on, so the match must be the shortest one.
  const classes = ['1', '2', '3', ''].map((fireRisk) => /“(.*?)”/.exec(fireNotice({ fireRisk }))?.[1])
  expect(classes).toEqual(['高火险区域', '中火险区域', '低火险区域', '低火险区域'])
})

test.each([
  ['["08:00","18:00"]', '08:00至18:00'],
  ['08:00至18:00', '08:00至18:00'],
  ['上午', '上午'],
  ['["08:00","18', ''],
  ['["08:00"]', '08:00'],
  [['08:00', '18:00'], '08:00至18:00'],
  [null as never, ''],
])('the hours %s are read as %s', (workTimes, text) => expect(spokenHours(workTimes)).toBe(text))
