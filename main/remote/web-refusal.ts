/** Answered in place of a result: a status and one text, without an error payload. */
export class WebRefusal extends Error {
  readonly status: number

  constructor(status: number, text: string) {
    super(text)
    this.status = status
  }
}
