/*
 * Pins down the rules that turn an order's state into what a card shows: which button it offers,
 * in what order cards and lines appear, how old an order is and who reads which note. The
 * functions are pure, so the tests pass in plain objects and a fixed time.
 */
import { expect, test } from 'vitest'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { orderLabels } from './order-labels.ts'
import { advanceOf, elapsedMinutes, openFirst, resumeOffer, shownLines, shownNotes } from './order-view.ts'

// For a store one press runs through the remaining statuses, so pending gives three steps and
// ready gives one. Elsewhere a press is a single step.
test.each([
  ['kitchen', 'pending', 'Preparing', ['preparing']],
  ['orders', 'preparing', 'Ready', ['ready']],
  ['orders', 'ready', 'Completed', ['completed']],
  ['orders', 'completed', undefined, undefined],
  ['incoming', 'pending', 'Delivered', ['preparing', 'ready', 'completed']],
  ['incoming', 'ready', 'Delivered', ['completed']],
  ['incoming', 'completed', undefined, undefined],
  ['incoming', 'cancelled', undefined, undefined],
] as const)('%s: a %s order offers %s', (variant, status, label, steps) => {
  const advance = advanceOf(status, variant)
  expect([advance?.label.en, advance?.steps]).toEqual([label, steps])
})

// The order of the checks shows here: REVIEW is refused even when paid, whereas OBSERVER is
// refused only while money is due.
test.each([
  [null, undefined, 'due', undefined],
  ['sale', undefined, 'due', 'استدعاء'],
  [null, 'RECEIVED', 'due', 'فتح بالكاشير / تحصيل'],
  ['sale', 'LEGACY', 'due', 'فتح بالكاشير / تحصيل'],
  [null, 'OBSERVER', 'due', 'مسند لكاشير آخر, refused'],
  [null, 'REVIEW', 'paid', 'يتطلب مراجعة, refused'],
  ['sale', 'LINKED', 'paid', undefined],
  [null, 'OBSERVER', 'paid', undefined],
  ['sale', undefined, 'on account', undefined],
] as const)('the sale %s of a %s order, %s, is offered as "%s"', (saleId, online, payment, offered) => {
  const offer = resumeOffer({ saleId, online, payment })
  // Compares the Arabic because two of the labels are identical in English.
  expect(offer && offer.label.ar + (offer.isRefused ? ', refused' : '')).toBe(offered)
})

test('what is over comes last, and shows nothing as new or to be made', () => {
  const line = { productName: 'Tea', quantity: 1, modifiers: [] }
  const orders = (['completed', 'ready', 'cancelled', 'pending'] as const).map(status => ({
    status,
    lines: [
      { ...line, mark: 'added' as const },
      { ...line, mark: 'removed' as const },
      { ...line, mark: 'made' as const },
    ],
  }))
  const shown = openFirst(orders).map(order => [order.status, ...shownLines(order).map(({ mark }) => mark)])
  // Each group keeps its incoming order. Cancelling turns "added" into "cancelled" but leaves
  // "made", while completing clears both.
  expect(shown).toEqual([
    ['ready', 'added', 'removed', 'made'],
    ['pending', 'added', 'removed', 'made'],
    ['completed', undefined, 'removed', undefined],
    ['cancelled', 'cancelled', 'removed', 'made'],
  ])
})

// The first row is 119,999 ms, rounded down to 1 minute; the last would be -2 and is raised to 0.
test.each([
  ['12:01:59.999', 1],
  ['13:30:00.000', 90],
  ['11:58:00.000', 0],
])('at %s an order of noon is %i minutes old', (time, minutes) =>
  expect(elapsedMinutes('2026-05-01T12:00:00.000Z', Date.parse(`2026-05-01T${time}Z`))).toBe(minutes),
)

test("the kitchen reads only the customer's note, and nobody an empty one", () => {
  // The blank message trims to nothing and is dropped, while the line break inside the customer's
  // note survives.
  const notes = { customerNote: 'No nuts\nNo ice', customerMessage: ' ', internalNote: 'Owes 20' }
  const customerNote = { kind: 'customerNote', text: 'No nuts\nNo ice' }
  expect(shownNotes(notes, 'kitchen')).toEqual([customerNote])
  expect(shownNotes(notes, 'orders')).toEqual([customerNote, { kind: 'internalNote', text: 'Owes 20' }])
})

test('whoever can’t open an order without the platform is told the name of the button that helps', () => {
  // The quotation marks belong to the match, so renaming the button without the message fails
  // here.
  const { en, ar } = orderMessages.onlineOrderNotOpened
  expect(en).toContain(`“${orderLabels.paidElsewhere.en}”`)
  expect(ar).toContain(`«${orderLabels.paidElsewhere.ar}»`)
})
