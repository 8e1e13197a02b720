/*
 * Tests two rules of the approvals: a checklist that can't be read blocks a pass but never a
 * refusal, and the type of a failure is sent only with a failing verdict. The first is tried on
 * the manager's decision as well as on the city's audit.
 */
import { expect, test, vi } from 'vitest'
import { firstProblem } from '@/common/checks'
import type { SignIn } from '@/features/sign-ins/sign-in'
import { baseCompletion, submitAction } from './completions'
import { actionsOf, prepare } from './sign-in-task'
import { maintenanceTask } from './task-lines'

// Vitest hoists this above the imports, so the modules under test load with the stub.
vi.mock('@/common/helper', () => ({ request: vi.fn() }))

/**
 * Status 4 places the sign-in with the manager, and the opinion is filled in so that only the
 * checklist can raise a problem.
 */
function arrived(path: string | null, given: Partial<SignIn>): SignIn {
  const signIn = { id: '1', workType: '1', status: 4, sgxmjlAuditContent: '同意', path, ...given } as SignIn
  prepare(signIn)
  return signIn
}

test.each([
  ['[{"hideTableName":"围栏"}]', undefined],
  ['[]', undefined],
  ['[{"hide', '已损坏'],
  [null, '尚未加载'],
])(
  'a sign-in with the items %s is approved only when they can be read, and refused all the same',
  (path, text) => {
    // The default reads submit when the function is called, by which time the constant below is
    // set.
    const problemIn = (signIn: SignIn, checks = submit.checks) => firstProblem(signIn, checks!)?.text
    const submit = submitAction(
      baseCompletion,
      baseCompletion.useStep('地市安全主管审核', () => undefined),
    )
    const why = text && expect.stringContaining(text)

    const pending = arrived(path, { videoStartUser: '7' })
    const [pass, refuse] = actionsOf(maintenanceTask, pending, [])
    expect(problemIn(pending, pass.checks)).toEqual(why)
    expect(problemIn(pending, refuse.checks)).toBeUndefined()

    // Here '2' passes and '1' fails, so the unreadable list matters only for the first.
    const finished = { cityExamine: '已核对' }
    expect(problemIn(arrived(path, { ...finished, isCityexamine: '2' }))).toEqual(why)
    expect(problemIn(arrived(path, { ...finished, isCityexamine: '1' }))).toBeUndefined()
  },
)

test.each([
  ['1', '3'],
  ['0', ''],
])('the type of a failure travels with the verdict %s as "%s"', (isProexamine, proAuditType) => {
  // The record holds the type '3' in both cases; with the verdict '0' it must still leave as an
  // empty string.
  const step = baseCompletion.useStep('省质检中心人员审核', () => undefined)
  const judged = { isProexamine, proAuditType: '3', proExamine: '已核对' } as SignIn
  expect(submitAction(baseCompletion, step).send?.(judged).variables).toMatchObject({
    isProexamine,
    proAuditType,
  })
})
