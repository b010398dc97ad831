import { Cr, Dr, finalizeDraft, type JournalDraft } from './draft.ts'

interface PurchasePosting {
  /** Its number. */
  readonly invoice: string
  readonly supplierId: string
  readonly taxCents: number
  readonly totalCents: number
  /** All of the tax, where it isn't known. */
  readonly recoverableTaxCents?: number
}

/** What a purchase costs beyond its recoverable tax and the value that its goods have in the stock. */
const splitOf = (
  { totalCents, taxCents, recoverableTaxCents = taxCents }: PurchasePosting,
  inventoryCents: number,
) => ({ inputTax: recoverableTaxCents, variance: totalCents - recoverableTaxCents - inventoryCents })

/** All of it is owed to the supplier; what was paid at once is posted as payments. */
export function purchaseDraft(purchase: PurchasePosting, inventoryCents: number): JournalDraft | null {
  const { inputTax, variance } = splitOf(purchase, inventoryCents)
  return finalizeDraft({
    description: `Purchase ${purchase.invoice}`,
    lines: [
      Dr('inventory', inventoryCents),
      variance > 0 ? Dr('inventory_adjustment', variance) : Cr('inventory_adjustment', -variance),
      Dr('vat_input', inputTax),
      Cr('payables', purchase.totalCents, { partyType: 'supplier', partyId: purchase.supplierId }),
    ],
  })
}

export function purchaseReturnDraft(returned: PurchasePosting, inventoryCents: number): JournalDraft | null {
  const { inputTax, variance } = splitOf(returned, inventoryCents)
  return finalizeDraft({
    description: `Purchase return ${returned.invoice}`,
    lines: [
      Dr('payables', returned.totalCents, { partyType: 'supplier', partyId: returned.supplierId }),
      // the rest of a purchase can go back for less than nothing, where its first units took too much out
      inventoryCents > 0 ? Cr('inventory', inventoryCents) : Dr('inventory', -inventoryCents),
      variance > 0 ? Cr('inventory_adjustment', variance) : Dr('inventory_adjustment', -variance),
      Cr('vat_input', inputTax),
    ],
  })
}
