import { sumOf } from '#common/sum-of.ts'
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

interface SaleReturnPosting extends SalePosting {
  /** What the returned goods are worth in the stock; their cost, where that isn't known. */
  readonly inventoryCents?: number
}

/** Takes back what the sale had booked. If the goods are worth more or less by now, that is an adjustment. */
export function saleReturnDraft(sale: SaleReturnPosting): JournalDraft | null {
  const { invoice, taxCents, cogsCents } = sale
  const { inventoryCents = cogsCents } = sale
  const variance = cogsCents - inventoryCents
  return finalizeDraft({
    description: `Sale return ${invoice}`,
    lines: [
      Dr('sales_returns', revenueCents(sale)),
      Dr('vat_output', taxCents),
      ...refundLines(sale),
      Dr('inventory', inventoryCents),
      Cr('cogs', cogsCents),
      variance > 0 ? Dr('inventory_adjustment', variance) : Cr('inventory_adjustment', -variance),
    ],
  })
}

/** What doesn't come off the customer's debt leaves the drawer or goes back to the card. */
function refundLines({ customerId, totalCents, payments }: SaleReturnPosting): DraftLine[] {
  const [first, ...others] = payments
  const firstCents = totalCents - sumOf(others, ({ amountCents }) => amountCents)
  return [{ method: first?.method ?? 'cash', amountCents: firstCents }, ...others].map(
    ({ method, amountCents }) =>
      method === 'credit'
        ? Cr('receivables', amountCents, { partyType: 'customer', partyId: customerId })
        : Cr(tenderKey(method), amountCents),
  )
}
