import { type AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import type { AccountingMessage } from '#contract/messages/accounting-messages.ts'
import { withDetail } from '#contract/messages/message.ts'

// The type makes sure that the screens know the message's Arabic.

export const refused = (message: AccountingMessage, detail = ''): AuthDomainError =>
  refusal(withDetail(message, detail))
export const missing = (message: AccountingMessage): AuthDomainError => notFound(message)
