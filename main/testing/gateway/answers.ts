/*
 * Shapes the gateway's replies: an error that ends a call early, and the result lists of an
 * invoice check.
 */
import type { ValidationMessage, ValidationResults } from '#main/einvoice/index.ts'
import { EarlyAnswer } from '../loopback/answer.ts'

export class Refusal extends EarlyAnswer {
  constructor(status: number, code: string, message: string) {
    super({ status, body: { errors: [{ code, message }] } }, message)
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
  // Errors outweigh warnings: one error and two warnings give ERROR, with both warnings still
  // listed. Two empty lists give PASS.
  return {
    infoMessages: [],
    warningMessages: warnings.map(as('WARNING')),
    errorMessages: errors.map(as('ERROR')),
    status: errors.length > 0 ? 'ERROR' : warnings.length > 0 ? 'WARNING' : 'PASS',
  }
}
