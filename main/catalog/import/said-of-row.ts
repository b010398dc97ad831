import { AmountTooLargeError } from '#common/decimal.ts'
import type { Label } from '#common/label.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { ProductImportRowResult } from '#contract/product-import.ts'

type Said = Pick<ProductImportRowResult, 'message' | 'labels'>

/** What a result says of a row: as one text, and in both languages for the screens. */
export const saidOfRow = (...labels: Label[]): Said => ({
  message: labels.map(({ en }) => en).join('; '),
  labels,
})

/** Why a row failed. A failure that is no refusal keeps its own text. */
export function saidOfFailure(failure: unknown): Said {
  const message = failure instanceof Error ? failure.message : ''
  if (!message) return saidOfRow(importMessages.failed)
  if (failure instanceof AuthDomainError) return { message, labels: [failure.label] }
  if (failure instanceof AmountTooLargeError) return { message, labels: [failureMessages.amountTooLarge] }
  return { message }
}
