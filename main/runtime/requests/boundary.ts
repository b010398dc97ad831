import { ZodError } from 'zod'
import { AmountTooLargeError } from '#common/decimal.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { type DomainErrorPayload, type ErrorField, FORM_FIELDS, wireFormOf } from '#contract/error-payload.ts'
import { authErrors } from '#contract/messages/auth-errors.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { withDetail } from '#contract/messages/message.ts'
import { ProgrammingError } from '../programming-error.ts'

/** Converts a failure for the page: an error whose message is the serialised payload and nothing else. */
export const toIpcError = (failure: unknown): Error =>
  new Error(wireFormOf(failure instanceof ZodError ? schemaPayload(failure) : toDomainErrorPayload(failure)))

function schemaPayload(failure: ZodError): DomainErrorPayload {
  const issue = failure.issues[0]
  const field = issue?.path[0]
  return {
    code: 'VALIDATION_FAILED',
    message: issue?.message ?? authErrors.VALIDATION_FAILED.en,
    field: FORM_FIELDS.has(field) ? (field as ErrorField) : undefined,
  }
}

/** Only a domain error's message reaches the user; other failures get a fixed text, and theirs is only logged. */
function toDomainErrorPayload(failure: unknown): DomainErrorPayload {
  if (failure instanceof AuthDomainError)
    return { code: failure.code, message: failure.message, field: failure.field }
  if (failure instanceof AmountTooLargeError)
    return { code: 'VALIDATION_FAILED', message: failureMessages.amountTooLarge.en }
  // same code as any unexpected failure, but its own message: the database is fine
  if (failure instanceof ProgrammingError)
    return { code: 'DATABASE_UNAVAILABLE', message: failureMessages.programmingError.en }
  const code = databaseCodeOf(failure)
  switch (code) {
    case undefined:
      return { code: 'DATABASE_UNAVAILABLE', message: authErrors.DATABASE_UNAVAILABLE.en }
    case 'P2025':
      return { code: 'AUTH_NOT_FOUND', message: authErrors.AUTH_NOT_FOUND.en }
    case 'P2002':
      return { code: 'VALIDATION_FAILED', message: failureMessages.valueTaken.en }
    case 'P2003':
      return { code: 'VALIDATION_FAILED', message: withDetail(failureMessages.stillReferenced.en, code) }
    default:
      return { code: 'VALIDATION_FAILED', message: withDetail(failureMessages.databaseRefused.en, code) }
  }
}

function databaseCodeOf(failure: unknown): string | undefined {
  if (typeof failure !== 'object' || failure === null || !('code' in failure)) return undefined
  return typeof failure.code === 'string' && failure.code.startsWith('P') ? failure.code : undefined
}
