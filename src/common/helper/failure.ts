/**
 * - refused: the platform said no, and why
 * - expired: the session has ended
 * - status: the server answered with an HTTP error, or with something unreadable
 * - transport: no answer came
 * - overtaken: a newer question has been asked meanwhile
 */
export type FailureKind = 'refused' | 'expired' | 'status' | 'transport' | 'overtaken'

/** A request that failed. The user has been told already, so most callers let it pass. */
export class RequestFailure extends Error {
  constructor(readonly kind: FailureKind) {
    super(`request ${kind}`)
    this.name = 'RequestFailure'
  }
}

/** Whether a question got lost on its way: it is worth asking again, while a refusal is an answer. */
export const isUnanswered = (failure: unknown) =>
  failure instanceof RequestFailure && ['transport', 'expired'].includes(failure.kind)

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
