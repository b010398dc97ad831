/** A mistake in our own code, never the user's or the machine's. The test shop fails on every one that is logged. */
export class ProgrammingError extends Error {
  override readonly name = 'ProgrammingError'
}

/** The diagnostics channel on which `recordError` publishes them. */
export const PROGRAMMING_ERRORS = 'kolvenpos:programming-error'
