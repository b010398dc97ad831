import { expect, test } from 'vitest'
import { advanceOf, elapsedMinutes, headingOf, isShown, resumeOffer, shownNotes } from './order-view.ts'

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

test('what was cancelled or served leaves the kitchen, and not the counter, while its money is to settle', () => {
  const unsettled = { id: 'change', items: [], amountCents: -500 }
  const shown = (['preparing', 'completed', 'cancelled'] as const).map(status =>
    (['kitchen', 'orders'] as const).map(variant => isShown({ status, unsettled }, variant)),
  )
  expect(shown).toEqual([
    [true, true],
    [false, true],
    [false, true],
  ])
  expect(isShown({ status: 'completed' }, 'kitchen')).toBe(true)
})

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
  expect(offer && offer.label.ar + (offer.isRefused ? ', refused' : '')).toBe(offered)
})

test.each([
  ['T01', 'Sara', 'T01'],
  [null, 'Sara', 'Sara'],
  [null, null, '#9f3c'],
])('table %s and label %s are headed %s', (tableCode, label, heading) =>
  expect(headingOf({ id: 'order-77a19f3c', tableCode, label })).toBe(heading),
)

test.each([
  ['12:01:59.999', 1],
  ['13:30:00.000', 90],
  ['11:58:00.000', 0],
])('at %s an order of noon is %i minutes old', (time, minutes) =>
  expect(elapsedMinutes('2026-05-01T12:00:00.000Z', Date.parse(`2026-05-01T${time}Z`))).toBe(minutes),
)

test("the kitchen reads only the customer's note, and nobody an empty one", () => {
  const notes = { customerNote: 'No nuts\nNo ice', customerMessage: ' ', internalNote: 'Owes 20' }
  const customerNote = { kind: 'customerNote', text: 'No nuts\nNo ice' }
  expect(shownNotes(notes, 'kitchen')).toEqual([customerNote])
  expect(shownNotes(notes, 'orders')).toEqual([customerNote, { kind: 'internalNote', text: 'Owes 20' }])
})
