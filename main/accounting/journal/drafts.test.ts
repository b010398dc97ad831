/*
 * Checks the drafts that sales, purchases, cash and stock movements turn into, and the errors for
 * faulty ones. Each draft is flattened into one line of text, with debits positive, credits
 * negative and the party in brackets, so a single comparison covers accounts, amounts, parties and
 * the order of lines.
 */
import { describe, expect, test } from 'vitest'
import { Cr, Dr, finalizeDraft, type JournalDraft } from './draft.ts'
import {
  cashDifferenceDraft,
  cashTransactionDraft,
  customerPaymentDraft,
  stockAdjustmentDraft,
  supplierPaymentDraft,
} from './money-drafts.ts'
import { purchaseDraft, purchaseReturnDraft } from './purchase-drafts.ts'
import { saleDraft, saleReturnDraft } from './sale-drafts.ts'

/** Debits are positive; a party stands behind the account. */
const written = (draft: JournalDraft | null): string | null =>
  draft &&
  `${draft.description}: ${draft.lines
    .map(({ key, debit, credit, partyId }) => `${key}${partyId ? `(${partyId})` : ''} ${debit - credit}`)
    .join(', ')}`

/**
 * The total includes the tax: 1150 is 1000 of revenue and 150 of VAT. The goods cost 600.
 */
const sale = { invoice: '7', customerId: 'noor', taxCents: 150, totalCents: 1150, cogsCents: 600 }
/**
 * The part of a sale that doesn't depend on the tenders. It adds up to -1150, so the tender lines
 * before it must come to 1150.
 */
const REST = 'sales_revenue -1000, vat_output -150, cogs 600, inventory -600'

// Tenders count only up to the total. Cash of 2000 for 1150 is posted as 1150, since the change
// went back; after 1000 in cash, a second tender of 600 counts for the 150 still open. The part on
// credit falls to the customer's receivables.
test.each([
  ['change stays out', [['cash', 2000]], `cash 1150, ${REST}`],
  [
    'what a card leaves is owed',
    [
      ['card', 300],
      ['credit', 850],
    ],
    `card_clearing 300, receivables(noor) 850, ${REST}`,
  ],
  [
    'two tenders count in their order',
    [
      ['cash', 1000],
      ['cash', 600],
    ],
    `cash 1000, cash 150, ${REST}`,
  ],
] as const)('a sale: %s', (_, tenders, expected) => {
  const payments = tenders.map(([method, amountCents]) => ({ method, amountCents }))
  expect(written(saleDraft({ ...sale, payments }))).toBe(`Sale 7: ${expected}`)
})

// The cost of sales is taken back at the original 600, while the stock rises by what the goods are
// worth now. The gap goes to inventory_adjustment: at 540 it is a debit of 60, at 610 a credit of
// 10.
test.each([
  [{ cash: 1150 }, 600, 'cash -1150, inventory 600, cogs -600'],
  [{ credit: 1150 }, 540, 'receivables(noor) -1150, inventory 540, cogs -600, inventory_adjustment 60'],
  [{ card: 1150 }, 610, 'card_clearing -1150, inventory 610, cogs -600, inventory_adjustment -10'],
  [{ cash: 250, credit: 900 }, 600, 'cash -250, receivables(noor) -900, inventory 600, cogs -600'],
])('a return refunded by %j, with goods worth %i now', (refunds, inventoryCents, expected) => {
  // The order in which the refunds are written is the order of the expected lines.
  const payments = Object.entries(refunds).map(([method, amountCents]) => ({ method, amountCents }))
  expect(written(saleReturnDraft({ ...sale, payments, inventoryCents }))).toBe(
    `Sale return 7: sales_returns 1000, vat_output 150, ${expected}`,
  )
})

describe('purchases', () => {
  const purchase = { invoice: '3', supplierId: 'dairy', taxCents: 150, totalCents: 1150 }
  // Without recoverableTaxCents the whole tax of 150 is recoverable. With 75, the goods cost 1150
  // - 75 = 1075; stock takes 1074 of that and the odd cent goes to inventory_adjustment. With 0
  // there is no VAT line, and the tax becomes part of the stock's value.
  test.each([
    [purchase, 1000, 'inventory 1000, vat_input 150, payables(dairy) -1150'],
    [
      { ...purchase, recoverableTaxCents: 75 },
      1074,
      'inventory 1074, inventory_adjustment 1, vat_input 75, payables(dairy) -1150',
    ],
    [{ ...purchase, recoverableTaxCents: 0 }, 1150, 'inventory 1150, payables(dairy) -1150'],
  ])('%#: stock, recoverable tax and the difference', (bought, inventoryCents, expected) => {
    expect(written(purchaseDraft(bought, inventoryCents))).toBe(`Purchase 3: ${expected}`)
  })

  // The supplier's debt falls by the full 1150. Goods bought for 1000 leave the stock at 900, so
  // the other 100 is credited to inventory_adjustment.
  test('goods that went back at another value than they cost', () => {
    expect(written(purchaseReturnDraft(purchase, 900))).toBe(
      'Purchase return 3: payables(dairy) 1150, inventory -900, inventory_adjustment -100, vat_input -150',
    )
  })
})

/**
 * Only an expense carries recoverable tax here: 115 splits into 100 of expense and 15 of VAT.
 */
const cash = (kind: 'deposit' | 'withdrawal' | 'expense' | 'income' | 'adjustment', amountCents: number) =>
  cashTransactionDraft({
    kind,
    amountCents,
    reference: null,
    recoverableTaxCents: kind === 'expense' ? 15 : 0,
  })

// The drafts are built while the table is, so a builder that throws stops the whole file from
// loading, not just its own case. The sign of an adjustment picks the account: 5 goes to
// cash_over, -5 to cash_short. A difference of zero gives null, as there is nothing to post.
test.each([
  [cash('deposit', 500), 'Cash deposit: cash 500, owner_capital -500'],
  [cash('withdrawal', 500), 'Cash withdrawal: owner_drawings 500, cash -500'],
  [cash('expense', 115), 'Cash expense: general_expense 100, vat_input 15, cash -115'],
  [cash('income', 500), 'Cash income: cash 500, other_income -500'],
  [cash('adjustment', 5), 'Cash adjustment: cash 5, cash_over -5'],
  [cash('adjustment', -5), 'Cash adjustment: cash_short 5, cash -5'],
  [cashDifferenceDraft('Count', 0), null],
  [
    stockAdjustmentDraft('Stock stocktake', -3000),
    'Stock stocktake: inventory_adjustment 3000, inventory -3000',
  ],
  [stockAdjustmentDraft('New', 120, 'owner_capital'), 'New: inventory 120, owner_capital -120'],
  [customerPaymentDraft('transfer', 9, 'noor'), 'Customer payment: bank 9, receivables(noor) -9'],
  [supplierPaymentDraft('card', 9, 'dairy'), 'Supplier payment: payables(dairy) 9, card_clearing -9'],
])('money and stock: %#', (draft, expected) => expect(written(draft)).toBe(expected))

// The last two drafts balance, at 0.5 and at 5 on both sides, so only the check of the amounts can
// catch them: one isn't in whole cents, the other has a line with both a debit and a credit.
test.each([
  [[Dr('cash', 100), Cr('bank', 99)], 'Unbalanced journal draft (100 != 99): Test'],
  [[Dr('cash', 0.5), Cr('bank', 0.5)], 'Invalid journal line amounts'],
  [[{ ...Dr('cash', 5), credit: 5 }], 'Invalid journal line amounts'],
])('a faulty draft: %#', (lines, message) => {
  expect(() => finalizeDraft({ description: 'Test', lines })).toThrow(message)
})
