/*
 * Tests when the range check speaks up while the phone moves, with the platform's answers and the
 * dialog replaced by mocks.
 */
import { expect, test, vi } from 'vitest'
import { RequestFailure } from '@/common/helper'
import { stayDuring } from '@/platform/pages'
import { createRange } from './range'
import type { SignIn } from './sign-in'

/**
 * Vitest moves vi.mock above the imports, so its factories can only use variables that vi.hoisted
 * has created by then.
 */
const phone = vi.hoisted(() => ({ requestParam: vi.fn(), tellUser: vi.fn() }))
vi.mock('@/common/helper', async (usual) => ({
  ...(await usual<object>()),
  requestParam: phone.requestParam,
}))
vi.mock('@/platform/dialogs', async (usual) => ({ ...(await usual<object>()), tellUser: phone.tellUser }))

const signedAt = (latitude: number) =>
  ({ workMode: '1', projectId: '7', latitude, longitude: 104 }) as unknown as SignIn

test('who drives on while a sign-in is being sent is not told that it can’t be', async () => {
  const { measure, follow } = createRange({ isPresent: true })
  // The first answer differs from all later ones, so follow has a change to tell, and only the
  // stay around it keeps it silent.
  phone.requestParam.mockResolvedValueOnce({ outdis: true }).mockResolvedValue({ outdis: false })
  await measure(signedAt(25))
  await stayDuring(() => follow(signedAt(26)))
  expect(phone.tellUser).not.toHaveBeenCalled()
})

test('who drives to the site hears once that it is far, and nothing of that when it can’t be measured there', async () => {
  const signIn = signedAt(25)
  const { isInside, measure, follow, repeat } = createRange({ isPresent: true })
  // The reset also clears the calls of the test before, so the flags collected below start with
  // this measure.
  phone.requestParam.mockReset().mockResolvedValue({ outdis: false })
  await measure(signIn)
  // On a slow line the next place is reached before the answer.
  const answers = [25.1, 25.2, 25.3].map((latitude) => follow(Object.assign(signIn, { latitude })))
  await Promise.allSettled(answers)
  expect(phone.tellUser).toHaveBeenCalledTimes(1)
  expect(isInside(signIn)).toBe(false)

  phone.requestParam.mockRejectedValueOnce(new RequestFailure('refused'))
  await follow(Object.assign(signIn, { latitude: 26 }))
  expect(isInside(signIn)).toBeUndefined()

  // Only who has tapped is told why it can't.
  await repeat(signIn)
  // The fifth argument of each call in order: false for measure, true for the three moves and the
  // refused one, false for repeat.
  const areQuiet = phone.requestParam.mock.calls.map((asked: unknown[]) => asked[4])
  expect(areQuiet).toEqual([false, true, true, true, true, false])
})
