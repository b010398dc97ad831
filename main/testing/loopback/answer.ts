export interface Answer {
  readonly status: number
  readonly headers?: Readonly<Record<string, string>>
  /** Sent as JSON. */
  readonly body?: unknown
  /** Sent instead of the body. */
  readonly page?: string
}

/** Ends the handling of a request with an answer. */
export class EarlyAnswer extends Error {
  readonly answer: Answer

  constructor(answer: Answer, message = JSON.stringify(answer.body)) {
    super(message)
    this.answer = answer
  }
}
