import { AuthDomainError } from '#contract/domain-error.ts'

/** What was asked for breaks a rule. */
export const refusal = (message: string, field?: AuthDomainError['field']) =>
  new AuthDomainError('VALIDATION_FAILED', message, field)
