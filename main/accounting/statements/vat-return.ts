import type { VatReturn } from '#contract/accounting-statements.ts'
import type { Db } from '#main/runtime/index.ts'
import type { Period } from '../calendar.ts'
import { netCredit, netDebit, sumsWithoutSettlements, withSystemKey } from './account-sums.ts'

/** Sales without VAT count as taxable too: the books don't tell them apart. */
export async function vatReturn(db: Db, period: Period): Promise<VatReturn> {
  const [sums] = await db.readApart(sumsWithoutSettlements(db, period))
  const taxableSalesCents = netCredit(withSystemKey(sums, 'sales_revenue'))
  const salesReturnsCents = netDebit(withSystemKey(sums, 'sales_returns'))
  const outputVatCents = netCredit(withSystemKey(sums, 'vat_output'))
  const inputVatCents = netDebit(withSystemKey(sums, 'vat_input'))
  return {
    taxableSalesCents,
    salesReturnsCents,
    netTaxableSalesCents: taxableSalesCents - salesReturnsCents,
    outputVatCents,
    inputVatCents,
    netVatPayableCents: outputVatCents - inputVatCents,
  }
}
