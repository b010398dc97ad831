import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { DatabaseError, isDamage, isDiskFull, recordError } from '#main/runtime/index.ts'
import type { SaleRequest } from './check-sale.ts'

/** Words a database failure so that support can tell from a photograph of the screen which sale it was. */
export function describeSalePersistenceFailure(
  failure: unknown,
  { input, actor }: SaleRequest,
  shiftId: string | null,
): unknown {
  if (!(failure instanceof DatabaseError) || isDiskFull(failure) || isDamage(failure)) return failure
  recordError('sales.complete', failure) // the refusal that replaces it has no stack
  const facts = [
    `saleType=${input.saleType}`,
    `lines=${input.lines.length}`,
    `products=[${input.lines.map(line => line.productId)}]`,
    `cashier=${actor.id}`,
    `customer=${input.customerId ?? 'none'}`,
    `shift=${shiftId ?? 'none'}`,
    `payments=[${input.payments.map(payment => payment.method)}]`,
    `resume=${input.saleId ?? 'new'}`,
  ]
  return refusal(saleMessages.saleNotSaved, { detail: `(${failure.code}): ${facts.join(' ')}` })
}
