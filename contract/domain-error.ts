import type { AuthErrorCode, ErrorField } from './error-payload.ts'
import { authErrors } from './messages/auth-errors.ts'

/** A refusal that a service decides itself. Anything else that is thrown is a bug or a system failure. */
export class AuthDomainError extends Error {
  override readonly name = 'AuthDomainError'
  readonly code: AuthErrorCode
  readonly field: ErrorField | undefined

  constructor(code: AuthErrorCode, message: string = authErrors[code].en, field?: ErrorField) {
    super(message)
    this.code = code
    this.field = field
  }
}

/** The request breaks a business rule. */
export const refusal = (message: string, field?: ErrorField): AuthDomainError =>
  new AuthDomainError('VALIDATION_FAILED', message, field)

/** The request names a record that doesn't exist. */
export const notFound = (message?: string): AuthDomainError => new AuthDomainError('AUTH_NOT_FOUND', message)
