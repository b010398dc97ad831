/*
 * Pins down which messages an invoice earns, in which order, and how far an amount may stray
 * before it counts as wrong. Whole invoices go through `validateInvoice`, single lines through
 * `pushLineErrors` and bare pairs of numbers through `offBy`, so a failure shows at which level a
 * rule broke.
 */
import { expect, test } from 'vitest'
import { STANDARD, testInvoice } from '#main/testing/test-invoice.ts'
import { expected, inputs } from '../test-examples.ts'
import { offBy } from './amount-checks.ts'
import type { Invoice, InvoiceLine } from './invoice.ts'
import { pushLineErrors } from './line-checks.ts'
import { validateInvoice } from './validate-invoice.ts'

/**
 * The changes are spread last, so a row may also replace the counter, as the one with 1.5 does.
 */
const messagesWith = (changes: object, lines = 1) =>
  validateInvoice(testInvoice({ invoiceCounterValue: 1, ...changes }, lines))

test.each(['everything', 'empty', 'ties'] as const)(
  'the broken invoice "%s" gets all its messages, in order',
  name => {
    expect(validateInvoice(inputs.brokenInvoices[name] as Invoice)).toEqual(expected.brokenInvoices[name])
  },
)

// An empty list means that the change is accepted: a hash of blanks counts as absent, and rounding
// may be negative. The date with a line break at its end is refused because `$` without the `m`
// flag matches only at the very end.
test.each([
  [{ previousInvoiceHash: '  ' }, []],
  [{ payableAmount: undefined, taxTotal: undefined }, []],
  [{ payableRoundingAmount: -0.05, payableAmount: 22.95 }, []],
  [{ actualDeliveryDate: 'not tested on a simplified invoice' }, []],
  [{ ...STANDARD, buyer: { identification: { schemeId: 'CRN', value: '1' } } }, []],
  [{ issueDate: '2027-03-01\n' }, ['issueDate must be YYYY-MM-DD']],
  [{ invoiceCounterValue: 1.5 }, ['invoiceCounterValue (ICV) must be a positive integer']],
  [{ taxTotal: '3' }, ['taxTotal must be a finite number']],
  [{ prepaidAmount: Number.NaN }, ['prepaidAmount must be a finite number']],
  [{ documentCurrency: 'USD' }, ['taxTotalInSAR is required when documentCurrency is not SAR']],
  [
    { taxSubtotals: [{ taxableAmount: 20, taxAmount: 3, taxCategory: 'S' }] },
    ['taxSubtotal[0].taxPercent must be a finite number'],
  ],
  [
    { seller: undefined },
    ['Seller registration name is required', 'Seller VAT number is required', 'Seller address is required'],
  ],
])('an invoice with %j', (changes, messages) => expect(messagesWith(changes)).toEqual(messages))

// Differences of exactly 0.011 pass, though binary fractions can't hold them exactly. With 3 ×
// 333,333,333.33 − 999,999,979.99 = 20.00, both 20.011 and 19.989 are accepted even after large
// numbers have cancelled out.
test.each<[Partial<InvoiceLine>, string?]>([
  [{ lineTotal: 20.011 }],
  [{ lineTotal: 19.989 }],
  [{ lineTotal: 20.0111 }, 'lineTotal 20.0111 ≠ quantity×unitPrice−discount (20.00)'],
  [{ lineTotal: 20.02 }, 'lineTotal 20.02 ≠ quantity×unitPrice−discount (20.00)'],
  [{ unitPrice: 50, lineTotal: 100, vatAmount: 15.01 }],
  [{ unitPrice: 50, lineTotal: 100, vatAmount: 15.02 }, 'vatAmount 15.02 ≠ lineTotal×vatPercent (15.00)'],
  [{ unitPrice: 2.47, lineTotal: 4.94, vatAmount: 0.73 }],
  [{ quantity: 3, unitPrice: 333_333_333.33, discount: 999_999_979.99, lineTotal: 20.011 }],
  [{ quantity: 3, unitPrice: 333_333_333.33, discount: 999_999_979.99, lineTotal: 19.989 }],
  [{ quantity: 3, unitPrice: 333_333_333.33, discount: 999_999_999.99, lineTotal: 0, vatAmount: 0 }],
  [{ unitPrice: Infinity }, 'unitPrice must be a finite number >= 0'],
])('the tolerance of 0.011 is decimal: a line with %j', (changes, message) => {
  const errors: string[] = []
  pushLineErrors({ ...(testInvoice().lines[0] as InvoiceLine), ...changes }, errors)
  expect(errors).toEqual(message ? [`Line 1: ${message}`] : [])
})

test('the tolerance holds to the last digit of a long sum of large lines', () => {
  const line = { ...testInvoice().lines[0], quantity: 1, unitPrice: 1_999_999.97, lineTotal: 1_999_999.97 }
  const lines = Array(500).fill(line)
  // The sum is 500 × 1,999,999.97 = 999,999,985.00. Only the message about it counts here, since
  // other totals of the invoice aren't adjusted to these lines.
  const refused = (lineExtensionAmount: number) =>
    messagesWith({ lines, lineExtensionAmount }).some(message => message.includes('sum of line totals'))
  expect([999_999_984.9889, 999_999_984.989, 999_999_985.011, 999_999_985.0111].map(refused)).toEqual([
    true,
    false,
    false,
    true,
  ])
})

// The first row is 0.741 against 0.73, exactly at the limit; NaN and Infinity differ from whatever
// they are compared with here.
test.each([
  [(4.94 * 15) / 100, 0.73, false],
  [0.1 + 0.2, 0.289, false],
  [0.3, 0.2889, true],
  [Number.NaN, 1, true],
  [1, Infinity, true],
])('%d and %d differ: %s', (one, other, differ) => expect(offBy(one, other)).toBe(differ))
