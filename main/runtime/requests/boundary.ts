import { ZodError } from 'zod'
import { AmountTooLargeError } from '#common/decimal.ts'
import { AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import { wireFormOf } from '#contract/error-payload.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { schemaRefusal } from '#contract/schema-refusal.ts'
import { MasterKeyUnreadable } from '#host/desktop-host.ts'
import { isDamage } from '../database/index.ts'
import { isDiskFull } from '../disk-full.ts'
import { ProgrammingError } from '../programming-error.ts'

/** Converts a failure for the page: an error whose message is the serialised payload and nothing else. */
export const toIpcError = (failure: unknown): Error =>
  new Error(wireFormOf(failure instanceof ZodError ? schemaRefusal(failure) : domainErrorOf(failure)))

/** Only a domain error's message reaches the user; other failures get a fixed text, and theirs is only logged. */
export function domainErrorOf(failure: unknown): AuthDomainError {
  if (failure instanceof AuthDomainError) return failure
  if (failure instanceof AmountTooLargeError) return refusal(failureMessages.amountTooLarge)
  if (failure instanceof MasterKeyUnreadable) return refusal(failureMessages.masterKeyUnreadable)
  // same code as any unexpected failure, but its own message: the database is fine
  if (failure instanceof ProgrammingError)
    return new AuthDomainError('DATABASE_UNAVAILABLE', failureMessages.programmingError)
  // what was read after the change may have failed, so it may be recorded
  if (isDamage(failure)) return new AuthDomainError('DATABASE_UNAVAILABLE', failureMessages.databaseDamaged)
  const code = databaseCodeOf(failure)
  // a file that had no room says nothing of the database, which may have recorded the request
  if (isDiskFull(failure))
    return new AuthDomainError(code ? 'VALIDATION_FAILED' : 'DATABASE_UNAVAILABLE', failureMessages.diskFull)
  switch (code) {
    case undefined:
      return new AuthDomainError('DATABASE_UNAVAILABLE')
    case 'P2025':
      return notFound()
    case 'P2002':
      return refusal(failureMessages.valueTaken)
    case 'P2003':
      return refusal(failureMessages.stillReferenced, { detail: code })
    default:
      return refusal(failureMessages.databaseRefused, { detail: code })
  }
}

function databaseCodeOf(failure: unknown): string | undefined {
  if (typeof failure !== 'object' || failure === null || !('code' in failure)) return undefined
  return typeof failure.code === 'string' && failure.code.startsWith('P') ? failure.code : undefined
}
