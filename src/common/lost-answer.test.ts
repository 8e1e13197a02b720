/*
 * Plays through what happens to a submission whose answer is lost: whether it is looked up, when
 * the user is asked, and when it goes out again. Sending and looking up are mocks that work off a
 * list of outcomes, the clock is faked, and the tests answer the dialogs themselves. Every test
 * starts on the `form` page, since one of them leaves it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerDialog, dialogs } from '@/platform/dialogs'
import { configurePages, navigateTo, reLaunch } from '@/platform/pages'
import { RequestFailure } from './helper'
import { askedFirst, lookedUp, type NewForm } from './lost-answer'

configurePages({ routes: { list: {}, form: {} }, tabs: [], entry: 'list' })
beforeEach(() => {
  vi.useFakeTimers()
  reLaunch('form')
})
afterEach(() => void vi.useRealTimers())

type Outcome = RequestFailure['kind'] | 'done' | 'not done'

/** Requests that end like this one after the other; a failure is known by its kind. */
const ending = (...outcomes: Outcome[]) =>
  vi.fn(async () => {
    // Each call uses up one outcome. A call beyond the list fails with an undefined kind, so an
    // unexpected request doesn't pass for a success.
    const outcome = outcomes.shift()!
    if (outcome === 'done' || outcome === 'not done') return outcome === 'done'
    throw new RequestFailure(outcome)
  })

async function settle(answer: Promise<unknown>) {
  // The failure is caught before the clock moves, so that it never counts as unhandled; its kind
  // then compares like any other result.
  const settled = answer.catch((failure: RequestFailure) => failure.kind)
  await vi.advanceTimersByTimeAsync(10_000)
  return settled
}

test.each<[name: string, sent: Outcome[], found: Outcome[], result: unknown]>([
  ['what was refused is not taken for done', ['refused'], [], 'refused'],
  ['an error of the platform neither', ['status'], [], 'status'],
  ['without a signal nothing has arrived', ['offline'], [], 'offline'],
  ['what was done goes on', ['transport'], ['done'], true],
  ['also when something else has answered', ['unclear'], ['done'], true],
])('%s', async (_, sent, found, result) => {
  const [send, find] = [ending(...sent), ending(...found)]
  expect(await settle(lookedUp(find)(send))).toBe(result)
  // The lists must be used up exactly: an empty `found` proves that a refusal, an HTTP error or a
  // missing signal leads to no look-up.
  expect([send, find].map(({ mock }) => mock.calls.length)).toEqual([sent.length, found.length])
  expect(dialogs).toHaveLength(0)
})

test('nothing goes out again before the look-up has an answer', async () => {
  const [send, find] = [ending('transport', 'refused'), ending('transport', 'unclear', 'transport')]
  const answer = lookedUp(find)(send)
  await vi.advanceTimersByTimeAsync(1000)
  answerDialog(true)
  await vi.advanceTimersByTimeAsync(1000)
  // The user has agreed to try again, yet only the look-up was repeated: one sending so far, and
  // the question is open again.
  expect([send.mock.calls.length, dialogs.length]).toEqual([1, 1])

  // The refusal tells of what was done the first time.
  find.mockImplementationOnce(async () => false).mockImplementationOnce(async () => true)
  // Now the look-up says that nothing was done, so the form goes out a second time. That is
  // refused, the next look-up finds it done, and the result is true.
  answerDialog(true)
  expect(await settle(answer)).toBe(true)
  expect(send).toHaveBeenCalledTimes(2)
})

test('a look-up that hangs holds its user for ten seconds, and nothing goes out', async () => {
  const [send, find] = [ending('transport', 'done'), ending('not done')]
  const answer = lookedUp(find)(send)
  await vi.advanceTimersByTimeAsync(1000)
  find.mockImplementationOnce(() => new Promise(() => {}))
  answerDialog(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([send.mock.calls.length, dialogs.length]).toEqual([1, 1])
  // Declining hands the caller the failure of the sending, not anything about the look-up that
  // hangs.
  answerDialog(false)
  expect(await settle(answer)).toBe('transport')
})

test('a page that has gone asks nothing', async () => {
  const answer = lookedUp(ending('not done'))(ending('transport'))
  // This runs before the look-up has answered, so the page is gone by the time there would be
  // something to ask.
  navigateTo('list')
  expect([await settle(answer), dialogs.length]).toEqual(['transport', 0])
})

test('a platform that fails to tell holds nobody up', async () => {
  const [send, find] = [ending('transport', 'done'), ending('status', 'status')]
  const answer = lookedUp(find)(send)
  await vi.advanceTimersByTimeAsync(1000)
  answerDialog(true)
  expect(await settle(answer)).toBe(true)
  // An HTTP error from the look-up doesn't hold the form back once the user agrees, unlike a
  // look-up that gets no answer.
  expect(send).toHaveBeenCalledTimes(2)
})

test.each<[name: string, sent: Outcome[], found: Outcome[]]>([
  ['is refused because of it', ['transport', 'refused'], ['not done', 'not done', 'done']],
  ['waits for a look-up', ['transport'], ['not done', 'transport', 'transport', 'done']],
  ['is looked up twice', ['transport'], ['not done', 'transport', 'done']],
])('a later decision that %s is not taken for the first', async (_, sent, found) => {
  const [send, find] = [ending(...sent), ending(...found)]
  const deliver = lookedUp(find)
  const first = deliver(send)
  await vi.advanceTimersByTimeAsync(1000)
  // The first decision ends here unanswered and declined; whether it arrived stays open for the
  // second.
  answerDialog(false)
  expect(await settle(first)).toBe('transport')

  const second = deliver(send)
  await vi.advanceTimersByTimeAsync(1000)
  // Only a question about trying again is answered here. The dialog about the earlier submission
  // has to stay open for the check below.
  if (dialogs[0]?.message.includes('重试')) answerDialog(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(dialogs).toMatchObject([{ message: expect.stringContaining('上次的提交已经成功') }])
  answerDialog(true)
  expect(await settle(second)).toBe(true)
  // In the last two rows this is one: the second decision never went out, as the look-up before it
  // found the first one done. In the first row it went out and was refused.
  expect(send).toHaveBeenCalledTimes(sent.length)
})

test('a form that may have been filed asks until it has an answer, also after an attempt that ended early', async () => {
  // All three attempts share this form, so each starts with the mark that the one before has left.
  // Only the attempt that is done clears it; a refusal and a result of false leave it at 1.
  const form: NewForm = { unansweredSince: 1 }
  const file = askedFirst(form)
  for (const [outcome, since] of [
    ['not done', 1],
    ['refused', 1],
    ['done', undefined],
  ] as const) {
    const answer = file(ending(outcome))
    answerDialog(true)
    await settle(answer)
    expect(form.unansweredSince).toBe(since)
  }
})
