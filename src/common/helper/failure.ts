/**
 * Why a request failed. After "unclear" and "transport" the platform may have done what it was asked all the same.
 *
 * - refused: the platform said no, and why
 * - expired: the session has ended
 * - status: the server answered with an HTTP error
 * - unclear: an answer came, but none of the platform's own
 * - transport: no answer came
 * - offline: the phone had no signal, so nothing has arrived
 * - overtaken: a newer question has been asked meanwhile
 */
export type FailureKind = 'refused' | 'expired' | 'status' | 'unclear' | 'transport' | 'offline' | 'overtaken'

/** A request that failed. The user has been told already, so most callers let it pass. */
export class RequestFailure extends Error {
  /** What the request had carried to the platform, which may have taken it. */
  carried?: string

  constructor(readonly kind: FailureKind) {
    super(`request ${kind}`)
    this.name = 'RequestFailure'
  }
}

/**
 * Goes on without what the platform refuses or fails to tell, also where only a gateway has answered: another question
 * would end like this one. Where no answer came, the next may bring one.
 *
 *     const plan = await request<Plan>(…).catch(doWithout)
 */
export function doWithout(failure: unknown): undefined {
  if (!(failure instanceof RequestFailure) || !['refused', 'status', 'unclear'].includes(failure.kind))
    throw failure
}

/**
 * Lets only the answer to the newest question through:
 *
 *     const newest = latest()
 *     projects.value = await newest(request(…))
 */
export function latest(): <T>(answer: Promise<T>) => Promise<T> {
  let asked = 0
  return async (answer) => {
    const question = ++asked
    try {
      const value = await answer
      if (question === asked) return value
    } catch (error) {
      if (question === asked) throw error
    }
    throw new RequestFailure('overtaken')
  }
}
