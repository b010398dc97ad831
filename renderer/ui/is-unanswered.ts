import type { DomainErrorPayload } from '#contract/error-payload.ts'

/**
 * The connection or the service broke off, and nobody says that nothing was recorded. Unlike a refused request, this one may
 * have been carried out.
 */
export const isUnanswered = (failure: DomainErrorPayload | undefined): boolean =>
  failure?.code === 'DATABASE_UNAVAILABLE' && failure.isRecorded !== false
