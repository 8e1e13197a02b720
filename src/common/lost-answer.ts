import { now } from '@/platform/clock'
import { askUser, hideLoading, hideToast, showLoading, tellUser } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { settle } from './capture-marks'
import { doWithout, RequestFailure, showToast } from './helper'
import { askReload } from './reload'
import { isRecord } from './util'

/**
 * Where the signal breaks off, the platform may have done what it was asked, and only its answer is missing. So whoever
 * sends a change says how that is found out. What has a record of its own is looked up, and what begins one nobody can
 * tell but its user:
 *
 *     const complete = lookedUp(async () => !(await requestTask(id)))
 *     const file = askedFirst(form)
 *
 * The request goes out through that, as a step of its way:
 *
 *     once(
 *       () => passes(record, checks),
 *       () => complete(() => request(path, record, 'POST', true)),
 *     )
 *
 * It settles like the request itself: what was done all the same goes on as after an answer.
 */

/** `find` gives what the platform would have answered, or just true, and nothing where it has not been done. */
export function lookedUp<Answer = unknown>(
  find: () => Promise<NoInfer<Answer> | false | null | undefined>,
): (send: () => Promise<Answer>) => Promise<Answer> {
  /** What went out without an answer, as it failed: nobody knows yet what has become of it. */
  let open: RequestFailure | undefined

  const look = () => find().catch(passOverUntold)

  /** `isOwn` where what is open went out by this very tap. */
  async function deliver(send: () => Promise<Answer>, isOwn = false): Promise<Answer> {
    const page = topPage.value

    async function goOn(found: Answer) {
      settle(open?.carried ?? '')
      open = undefined
      // Its user may have changed the form since an earlier tap, or decided otherwise.
      if (!isOwn) await tellUser('上次的提交已经成功，这次没有再提交。')
      return found
    }

    /** Nobody can tell yet. A page that has gone asks nothing more. */
    async function askAgain(failure: unknown) {
      if (topPage.value !== page) throw failure
      hideToast()
      const question = '没有收到平台的回复，还不能确定是否成功。重试时会先核对，不会重复提交。'
      if (!(await askUser(question, { confirmText: '重试', cancelText: '稍后再试' }))) throw failure
      return deliver(send, isOwn)
    }

    if (open) {
      const told = await inTime(() => look().catch(() => soon(look)))
      if (told?.found) return goOn(told.found)
      if (!told) return askAgain(open)
    }
    try {
      const answer = await send()
      open = undefined
      return answer
    } catch (failure) {
      if (isLost(failure)) {
        open = failure as RequestFailure
        isOwn = true
        // The pages below may show what is no longer true.
        askReload()
      }
      if (!open) return giveUp(failure)
      const isAnswered = !hadNoAnswer(failure)
      if (!isAnswered) hideToast()
      const told = await inTime(() => soon(look))
      if (told?.found) return goOn(told.found)
      // What was answered stands.
      if (isAnswered) throw failure
      return askAgain(failure)
    }
  }

  return (send) => deliver(send)
}

/**
 * Lets a look-up pass whose answer the platform refuses: that holds nobody up. Where none came, what is looked up may
 * have been done, and doesn't go out again.
 */
export function passOverUntold(failure: unknown): undefined {
  if (isLost(failure)) throw failure
  return doWithout(failure)
}

/** Whether this is true of the record that the platform has by now. One that doesn't come tells nothing. */
export async function tells<R>(
  asked: Promise<R | null | undefined>,
  test: (record: R & object) => boolean,
): Promise<boolean> {
  const record = await asked
  return isRecord(record) && test(record)
}

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

/** A phone that changes its network needs a second for it. */
const soon = <Found>(look: () => Promise<Found>) => wait(1000).then(look)

/** What is told within ten seconds, if anything is: its user has waited already. */
async function inTime<Found>(look: () => Promise<Found>): Promise<{ found: Found } | undefined> {
  const page = topPage.value
  let isLate = false
  showLoading('正在核对是否成功...')
  const answer = look().then((found) => ({ found }))
  // Who has gone on meanwhile would take its failure for another.
  answer.catch(() => isLate && hideToast())
  const silence = wait(10_000).then(() => void (isLate = true))
  const told = await Promise.race([answer, silence]).catch(() => undefined)
  if (topPage.value === page) hideLoading()
  return told ?? undefined
}

/** What is remembered of a form for a new record, also over the app's end. */
export interface NewForm {
  /** Since when nobody knows whether the platform has it: it was sent, and no answer came. */
  unansweredSince?: number
  /** Its user wanted to send it, and the platform has neither taken nor refused it. */
  awaitsRetry?: boolean
}

/** Asks before a form goes out again that may have been filed already. Meanwhile its user can look into the list. */
export function askedFirst(form: NewForm): <Answer>(send: () => Promise<Answer>) => Promise<Answer> {
  return async (send) => {
    const earlier = form.unansweredSince
    const question = '上次提交没有收到回复，可能已经成功。确定再次提交吗？'
    if (earlier && !(await askUser(question, { confirmText: '再次提交' })))
      throw new RequestFailure('transport')
    // Not only when the answer fails to come: the phone may end the app before.
    form.unansweredSince = now().getTime()
    form.awaitsRetry = true
    try {
      const answer = await send()
      form.awaitsRetry = !answer
      // What ends early tells nothing of the earlier attempt.
      form.unansweredSince = answer === false ? earlier : undefined
      return answer
    } catch (failure) {
      if (!isLost(failure)) {
        form.unansweredSince = earlier
        return retryLater(form, failure)
      }
      hideToast()
      askReload()
      await tellUser('没有收到平台的回复，可能已经提交成功。请先返回列表查看，填写的内容会保留。')
      throw failure
    }
  }
}

/** The form waits for another try, unless the platform has said no. */
export function retryLater(form: NewForm, failure: unknown): never {
  form.awaitsRetry = !isOfKind(failure, 'refused')
  return giveUp(failure)
}

const isOfKind = (failure: unknown, ...kinds: RequestFailure['kind'][]) =>
  failure instanceof RequestFailure && kinds.includes(failure.kind)

/** No answer of the platform came, and it may have done what it was asked. */
export const isLost = (failure: unknown) => isOfKind(failure, 'unclear', 'transport')

/** The same, or nothing has even gone out. */
export const hadNoAnswer = (failure: unknown) => isLost(failure) || isOfKind(failure, 'offline')

/** Nothing has been done, and its user knows why. */
export function giveUp(failure: unknown): never {
  if (isOfKind(failure, 'offline')) showToast('当前没有网络信号，这次没有提交')
  throw failure
}
