/** Says no to a phone, which shows the text to its user and doesn't try again. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 400,
  ) {
    super(message)
  }
}

export const refuse = (message: string): never => {
  throw new Refusal(message)
}
