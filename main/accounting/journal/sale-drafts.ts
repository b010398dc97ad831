import { tenderKey } from '../chart/system-keys.ts'
import { Cr, Dr, type DraftLine, finalizeDraft, type JournalDraft } from './draft.ts'

interface SalePosting {
  /** Its number. */
  readonly invoice: string
  readonly customerId: string | null
  readonly taxCents: number
  readonly totalCents: number
  /** In the order recorded. */
  readonly payments: readonly { readonly method: string; readonly amountCents: number }[]
  /** What the goods had cost. */
  readonly cogsCents: number
}

const revenueCents = (document: { readonly totalCents: number; readonly taxCents: number }): number =>
  document.totalCents - document.taxCents

/** A sale or a debit note. Change never reaches the books, and what nobody paid is owed by the customer. */
export function saleDraft(sale: SalePosting): JournalDraft | null {
  const { invoice, customerId, taxCents, totalCents, payments, cogsCents } = sale
  const lines: DraftLine[] = []
  let remaining = totalCents
  for (const { method, amountCents } of payments) {
    if (method === 'credit') continue
    const applied = Math.min(Math.max(amountCents, 0), remaining)
    lines.push(Dr(tenderKey(method), applied))
    remaining -= applied
  }
  lines.push(
    Dr('receivables', remaining, { partyType: 'customer', partyId: customerId }),
    Cr('sales_revenue', revenueCents(sale)),
    Cr('vat_output', taxCents),
    Dr('cogs', cogsCents),
    Cr('inventory', cogsCents),
  )
  return finalizeDraft({ description: `Sale ${invoice}`, lines })
}

interface SaleReturnPosting extends Omit<SalePosting, 'payments'> {
  readonly refundMethod: string
  /** What the returned goods are worth in the stock; their cost, where that isn't known. */
  readonly inventoryCents?: number
}

/** Takes back what the sale had booked. If the goods are worth more or less by now, that is an adjustment. */
export function saleReturnDraft(sale: SaleReturnPosting): JournalDraft | null {
  const { invoice, customerId, taxCents, totalCents, cogsCents, refundMethod } = sale
  const { inventoryCents = cogsCents } = sale
  const variance = cogsCents - inventoryCents
  return finalizeDraft({
    description: `Sale return ${invoice}`,
    lines: [
      Dr('sales_returns', revenueCents(sale)),
      Dr('vat_output', taxCents),
      refundMethod === 'credit'
        ? Cr('receivables', totalCents, { partyType: 'customer', partyId: customerId })
        : Cr(tenderKey(refundMethod), totalCents),
      Dr('inventory', inventoryCents),
      Cr('cogs', cogsCents),
      variance > 0 ? Dr('inventory_adjustment', variance) : Cr('inventory_adjustment', -variance),
    ],
  })
}
