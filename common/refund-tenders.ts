export interface RefundTender {
  readonly method: 'cash' | 'card' | 'credit'
  readonly amountCents: number
}

/** How a return's total goes back: what is still owed for the sale comes off the debt, and `method` takes the rest. */
export function refundTenders(
  totalCents: number,
  method: RefundTender['method'],
  owedCents: number,
): RefundTender[] {
  const offDebtCents = method === 'credit' ? totalCents : Math.min(totalCents, owedCents)
  const tenders: RefundTender[] = [
    { method, amountCents: totalCents - offDebtCents },
    { method: 'credit', amountCents: offDebtCents },
  ]
  const refunds = tenders.filter(({ amountCents }) => amountCents > 0)
  return refunds.length > 0 ? refunds : [{ method, amountCents: 0 }]
}
