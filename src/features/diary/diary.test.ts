/*
 * Tests the checks of a diary and the presetting of its texts by scene. The checks are walked
 * through by filling in one field at a time, which pins their order as well as their presence. The
 * template tests hold back the answers of a mocked request and release them in a chosen order.
 */
import { expect, test, vi } from 'vitest'
import { firstProblem } from '@/common/checks'
import { takeTemplate, type Day } from './day'
import { handIn, newDiaryChecks, type Diary } from './diary'

/**
 * Vitest moves `vi.mock` above the imports, so the mock its factory uses has to be hoisted too.
 */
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
  // The -1 has to count as no choice, since constId is the first problem expected.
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

test('a template gives way to that of another scene, and to what was typed', async () => {
  const answers: ((template: Day) => void)[] = []
  // Each call leaves its resolver in `answers`, so the index is the order of the requests.
  request.mockImplementation(() => new Promise((answer) => answers.push(answer)))
  const day: Day = { spectacle: '1' }
  const first = takeTemplate(day)
  day.spectacle = '2'
  const second = takeTemplate(day)
  answers[1]({ logContent: '绑扎', inspectionContent: '间距' })
  await second
  // The signal may bring the answers in any order.
  answers[0]({ logContent: '开挖', inspectionContent: '深度' })
  await first
  expect(day).toEqual({ spectacle: '2', logContent: '绑扎', inspectionContent: '间距' })

  day.inspectionContent += '，已整改'
  const third = takeTemplate(Object.assign(day, { spectacle: '3' }))
  answers[2]({ logContent: '浇筑', inspectionContent: '标高' })
  await third
  // The untouched text follows the new scene, while the edited one keeps its addition.
  expect(day).toEqual({ spectacle: '3', logContent: '浇筑', inspectionContent: '间距，已整改' })
})
