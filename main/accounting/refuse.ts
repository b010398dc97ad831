import type { AccountingMessage } from '#contract/accounting-messages.ts'
import { type AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'

// The type makes sure that the screens know the message's Arabic.

export const refused = (message: AccountingMessage): AuthDomainError => refusal(message)
export const missing = (message: AccountingMessage): AuthDomainError => notFound(message)
