/*
 * Turns whatever stopped a copy into one refusal, with the failure's message as its detail.
 */
import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'

export const notCopied = (failure: unknown): AuthDomainError =>
  refusal(hostingMessages.notCopied, { detail: failure instanceof Error ? failure.message : String(failure) })
