/*
 * Checks how typed text becomes a count or a transaction request, with tables of inputs and
 * expected results.
 */
import { expect, test } from 'vitest'
import { compareCount } from './compare-count.ts'
import { BLANK_TRANSACTION, type TransactionForm, transactionRequest } from './transaction-form.ts'

// Each row holds the text, the expected cash, the count and the difference. "1.005" rounds up to
// 1.01, and a text that is no usable amount counts as 0, hence 0 - 160 = -160.
test.each([
  ['150', 160, 150, -10],
  ['0.3', 0.1, 0.3, 0.2],
  ['1.005', 1, 1.01, 0.01],
  ['', 160, 0, -160],
  ['.', 160, 0, -160],
  ['99999999999999999999', 160, 0, -160],
])('a count of "%s" against %d is %d, a difference of %d', (text, expected, counted, difference) =>
  expect(compareCount(text, expected)).toEqual({ counted, difference }),
)

const expense = { kind: 'expense', amount: '115', tax: '15' } as const

// Each row changes a few fields of the blank form. The first leaves the recovery undecided, and
// toEqual ignores the undefined rate. The deposit passes despite its empty percentage, because VAT
// counts only for an expense.
test.each<[Partial<TransactionForm>, object | undefined]>([
  [expense, { kind: 'expense', amount: 115, taxAmount: 15 }],
  [
    { ...expense, recovery: 'none' },
    { kind: 'expense', amount: 115, taxAmount: 15, vatRecoveryBps: 0 },
  ],
  [
    { ...expense, recovery: 'full' },
    { kind: 'expense', amount: 115, taxAmount: 15, vatRecoveryBps: 10_000 },
  ],
  [
    { ...expense, kind: 'deposit', recovery: 'partial', percent: '' },
    { kind: 'deposit', amount: 115, taxAmount: 0 },
  ],
  [
    { kind: 'adjustment', amount: '-3.25' },
    { kind: 'adjustment', amount: -3.25, taxAmount: 0 },
  ],
  [{ kind: 'withdrawal', amount: '-3.25' }, undefined],
  [{ kind: 'adjustment', amount: '-1000000000' }, undefined],
  [{ ...expense, tax: '.' }, undefined],
  [{ ...expense, recovery: 'partial', percent: '' }, undefined],
  [{ ...expense, recovery: 'partial', percent: '100.5' }, undefined],
])('the form %j sends %j', (typed, sent) =>
  expect(transactionRequest({ ...BLANK_TRANSACTION, ...typed })).toEqual(
    sent && { ...sent, reference: null, notes: null },
  ),
)
