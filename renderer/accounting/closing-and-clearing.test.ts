/*
 * Pins down which month comes before a given day, when a year counts as open, closed or not
 * finished, and what remains unexplained in a bank reconciliation. The date cases pass a fixed
 * day, so their results do not depend on when they run.
 */
import { expect, test } from 'vitest'
import type { ReconciliationView } from '#contract/accounting-results.ts'
import { reconciliationOf } from './bank/reconciliation.ts'
import { previousMonth, yearState } from './health/closing.ts'

test('in January, the month to close is last December', () => {
  expect(previousMonth(new Date(2027, 0, 31))).toEqual({ year: 2026, month: 12 })
  // Months count from 0 in a `Date` and from 1 in the result, so this is 31 March. Merely setting
  // the month back would give 31 February, which rolls over into March again.
  expect(previousMonth(new Date(2027, 2, 31))).toEqual({ year: 2027, month: 2 })
})

// A closed year covers those before it as well: with 2025 closed, 2024 is closed too.
test.each([
  [2025, null, 'open'],
  [2025, 2024, 'open'],
  [2025, 2025, 'closed'],
  [2024, 2025, 'closed'],
  [2026, 2025, 'notFinished'],
])('in 2026, with %2$s as the last closed year, the year %1$i is %3$s', (year, closedYear, state) => {
  expect(yearState(year, closedYear, new Date(2026, 5, 1))).toBe(state)
})

const item = (lineId: string, amountCents: number) => ({
  lineId,
  amountCents,
  entryNumber: 1,
  date: '2026-03-01T09:00:00.000Z',
  description: '',
  sourceType: 'sale' as const,
})
/**
 * Ticked items are added to the cleared balance: 1000 + 250 = 1250 cents with `in`, so 12.5 leaves
 * 0 and 12.49 leaves -1. With both ticked, 250 cents remain to be matched by 2.50.
 */
const VIEW: ReconciliationView = {
  bookBalanceCents: 0,
  clearedBalanceCents: 1000,
  history: [],
  open: [item('in', 250), item('out', -1000)],
}

// Text that gives no usable amount counts as 0 in the difference, 0 - 1000 = -1000, and explains
// nothing.
test.each([
  ['', [], -1000, false],
  ['10', [], 0, true],
  ['12.5', ['in'], 0, true],
  ['2.50', ['in', 'out'], 0, true],
  ['12.49', ['in'], -1, false],
  ['-', [], -1000, false],
  ['9999999999', [], -1000, false],
])('with a statement balance of "%s" and %j ticked, %i remains', (typed, ticked, difference, isExplained) => {
  expect(reconciliationOf(VIEW, new Set(ticked), typed)).toMatchObject({
    differenceCents: difference,
    isExplained,
  })
})

test('an empty balance explains nothing, even where nothing is left over', () => {
  const view = { ...VIEW, clearedBalanceCents: 0 }
  expect(reconciliationOf(view, new Set(), '')).toMatchObject({ differenceCents: 0, isExplained: false })
})
