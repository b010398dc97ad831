/** An HTTP error response: a status and a message, without an error payload. */
export class WebRefusal extends Error {
  readonly status: number

  constructor(status: number, text: string) {
    super(text)
    this.status = status
  }
}
