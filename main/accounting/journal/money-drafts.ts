import type { SystemKey } from '../chart/default-chart.ts'
import { tenderKey } from '../chart/system-keys.ts'
import { Cr, Dr, type DraftLine, finalizeDraft, type JournalDraft } from './draft.ts'

interface CashPosting {
  readonly kind: 'deposit' | 'withdrawal' | 'expense' | 'income' | 'adjustment'
  /** Signed for an adjustment. */
  readonly amountCents: number
  readonly reference: string | null
  readonly recoverableTaxCents: number
}

export const cashTransactionDraft = (transaction: CashPosting): JournalDraft | null =>
  finalizeDraft({ description: `Cash ${transaction.kind}`, lines: cashLines(transaction) })

function cashLines({ kind, amountCents, reference, recoverableTaxCents }: CashPosting): DraftLine[] {
  const memo = { memo: reference }
  switch (kind) {
    case 'deposit':
      return [Dr('cash', amountCents, memo), Cr('owner_capital', amountCents, memo)]
    case 'withdrawal':
      return [Dr('owner_drawings', amountCents, memo), Cr('cash', amountCents, memo)]
    case 'expense':
      return [
        Dr('general_expense', amountCents - recoverableTaxCents, memo),
        Dr('vat_input', recoverableTaxCents),
        Cr('cash', amountCents, memo),
      ]
    case 'income':
      return [Dr('cash', amountCents, memo), Cr('other_income', amountCents, memo)]
    case 'adjustment':
      return differenceLines(amountCents, memo)
  }
}

const differenceLines = (cents: number, memo?: { memo: string | null }): DraftLine[] =>
  cents >= 0
    ? [Dr('cash', cents, memo), Cr('cash_over', cents, memo)]
    : [Dr('cash_short', -cents, memo), Cr('cash', -cents, memo)]

/** More (or less) in the drawer than there should be. */
export const cashDifferenceDraft = (description: string, cents: number): JournalDraft | null =>
  finalizeDraft({ description, lines: differenceLines(cents) })

interface MissingCashPosting {
  /** Of a sale that was posted as paid in cash. */
  readonly byCardCents: number
  /** By how much a drawer was over, or short if negative: as it was posted with that cash, and without it. */
  readonly postedCents?: number
  readonly correctCents?: number
}

/** Cash that the books have, or missed in a drawer, was never taken. */
export function missingCashDraft(posting: MissingCashPosting): JournalDraft | null {
  const { byCardCents, postedCents = 0, correctCents = 0 } = posting
  const over = Math.max(0, correctCents) - Math.max(0, postedCents)
  const short = Math.min(0, correctCents) - Math.min(0, postedCents)
  const signed = (key: SystemKey, credit: number) => (credit > 0 ? Cr(key, credit) : Dr(key, -credit))
  return finalizeDraft({
    description: 'Cash not taken',
    lines: [
      Dr(tenderKey('card'), byCardCents),
      signed('cash_over', over),
      signed('cash_short', short),
      signed('cash', byCardCents - over - short),
    ],
  })
}

/** A change of the stock's value that no sale or purchase explains. */
export const stockAdjustmentDraft = (
  description: string,
  cents: number,
  offset: SystemKey = 'inventory_adjustment',
): JournalDraft | null =>
  finalizeDraft({
    description,
    lines:
      cents >= 0
        ? [Dr('inventory', cents), Cr(offset, cents)]
        : [Dr(offset, -cents), Cr('inventory', -cents)],
  })

export const customerPaymentDraft = (method: string, cents: number, partyId: string): JournalDraft | null =>
  finalizeDraft({
    description: 'Customer payment',
    lines: [Dr(tenderKey(method), cents), Cr('receivables', cents, { partyType: 'customer', partyId })],
  })

export const supplierPaymentDraft = (method: string, cents: number, partyId: string): JournalDraft | null =>
  finalizeDraft({
    description: 'Supplier payment',
    lines: [Dr('payables', cents, { partyType: 'supplier', partyId }), Cr(tenderKey(method), cents)],
  })
