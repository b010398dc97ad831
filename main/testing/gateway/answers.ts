import type { ValidationMessage, ValidationResults } from '#main/einvoice/index.ts'

export interface Answer {
  readonly status: number
  /** Sent as JSON. */
  readonly body?: unknown
}

/** Ends the handling of a request with an answer. */
export class Refusal extends Error {
  readonly answer: Answer

  constructor(status: number, code: string, message: string) {
    super(message)
    this.answer = { status, body: { errors: [{ code, message }] } }
  }
}

export interface Finding {
  readonly code: string
  readonly message: string
}

export function validationResults(
  errors: readonly Finding[],
  warnings: readonly Finding[],
): ValidationResults {
  const as =
    (status: string) =>
    (finding: Finding): ValidationMessage => ({ type: status, category: 'TEST_GATEWAY', status, ...finding })
  return {
    infoMessages: [],
    warningMessages: warnings.map(as('WARNING')),
    errorMessages: errors.map(as('ERROR')),
    status: errors.length > 0 ? 'ERROR' : warnings.length > 0 ? 'WARNING' : 'PASS',
  }
}
