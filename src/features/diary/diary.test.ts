import { expect, test, vi } from 'vitest'
import { firstProblem } from '@/common/checks'
import { takeTemplate, type Day } from './day'
import { handIn, newDiaryChecks, type Diary } from './diary'

const request = vi.hoisted(() => vi.fn())
vi.mock('@/common/helper', () => ({ request }))

const notYet = () => undefined
const head = ['constId', 'logType', 'weather', 'supervisionDate']

test.each([
  [
    handIn(notYet, []).checks!,
    [...head, 'spectacle', 'logContent', 'inspectionContent', 'workInfo', 'workload', 'qanda', 'imgPath'],
  ],
  [newDiaryChecks(notYet), [...head, 'workload']],
])('a task needs everything, a diary of one’s own accord little (%#)', (checks, names) => {
  const diary = { projectId: '7', projectName: '白沙', constId: -1 } as unknown as Diary
  for (const name of names) {
    expect(firstProblem(diary, checks)?.at).toBe(name)
    Object.assign(diary, { [name]: '1' })
  }
  expect(firstProblem(diary, checks)).toBeUndefined()
})

test('a project without construction units asks for none', () => {
  const diary = { projectId: '7' } as Diary
  for (const checks of [handIn(() => [], []).checks!, newDiaryChecks(() => [])])
    expect(firstProblem(diary, checks)?.at).toBe('logType')
})

test('a late template replaces neither that of a newer scene nor what was typed meanwhile', async () => {
  const answers: ((template: Day) => void)[] = []
  request.mockImplementation(() => new Promise((answer) => answers.push(answer)))
  const day: Day = { spectacle: '1', logContent: '早先写的' }
  const first = takeTemplate(day)
  day.spectacle = '2'
  const second = takeTemplate(day)
  day.inspectionContent = '刚写的'

  answers[0]({ logContent: '开挖', inspectionContent: '深度' })
  await first
  answers[1]({ logContent: '绑扎', inspectionContent: '间距' })
  await second
  expect(day).toEqual({ spectacle: '2', logContent: '绑扎', inspectionContent: '刚写的' })
})
