/*
 * Checks which fields are pointed out for a draft, and in what order, by comparing the ids of its
 * faults with an expected list. The cases lay their entries over one draft that has no fault of
 * its own, so a case shows only the effect of what it changes. The totals are calculated from that
 * same draft, without a supplier's profile, so it's the real calculation that decides which lines
 * are taxed.
 */
import { expect, test } from 'vitest'
import { faultsOf } from './draft-faults.ts'
import { fieldId, lineFieldId } from './field-ids.ts'
import { type DraftLine, emptyDraft, type PurchaseDraft, withProduct } from './purchase-draft.ts'
import { totalsOf } from './purchase-request.ts'
import { draftLine, TEA } from './test-draft.ts'

/**
 * Tea is taxed, so a line without a recovery would add a fault of its own to the other cases.
 */
const tea = (entries: Partial<DraftLine>) => ({ lines: [draftLine({ recovery: '0', ...entries })] })
/**
 * Its recovery is entered, which leaves the expiry date as the one thing that is missing.
 */
const milk = draftLine({ product: { ...TEA, id: 'milk', trackExpiry: true }, recovery: '100' })
const tenPayments = Array(10).fill({ method: 'cash', amount: 1 })

test.each<[string, Partial<PurchaseDraft>, string[]]>([
  ['a whole invoice', {}, []],
  ['nothing entered', { supplierId: '', lines: [] }, [fieldId('supplierId'), fieldId('search')]],
  ['an expiry date given', { lines: [{ ...milk, expiresAt: '2031-01-01' }] }, []],
  [
    'no expiry date, after a taxed line without recovery',
    { lines: [draftLine(), milk] },
    [lineFieldId('milk', 'expiresAt'), lineFieldId('tea', 'recoveryChoice')],
  ],
  ['exempt goods without recovery', tea({ product: { ...TEA, taxCategory: 'E' }, recovery: '' }), []],
  ['free goods without recovery', tea({ unitPrice: '0', recovery: '' }), []],
  [
    'the price of a new product not entered',
    { lines: withProduct([], { ...TEA, offeredPrice: 0 }) },
    [lineFieldId('tea', 'unitPrice')],
  ],
  ['a recovery above 100 %', tea({ recovery: '100.01' }), [lineFieldId('tea', 'recovery')]],
  ['the largest quantity', tea({ quantity: '10000' }), []],
  ['half a unit', tea({ quantity: '0.5' }), [lineFieldId('tea', 'quantity')]],
  [
    'a barcode scanned into the price',
    tea({ unitPrice: '6281000000010' }),
    [lineFieldId('tea', 'unitPrice')],
  ],
  ['too large a discount', { purchaseDiscount: '1000000000' }, [fieldId('purchaseDiscount')]],
  ['ten payments', { earlierPayments: tenPayments }, []],
  ['an eleventh payment', { earlierPayments: tenPayments, paymentAmount: '1' }, [fieldId('paymentAmount')]],
])('the fields pointed out for %s', (_, entries, fields) => {
  // The later spread wins: a case that gives its own `lines` replaces the line of tea.
  const draft = { ...emptyDraft('2026-03-01'), supplierId: 'dairy', ...tea({}), ...entries }
  expect(faultsOf(draft, totalsOf(draft, undefined)).map(({ fieldId }) => fieldId)).toEqual(fields)
})
