/*
 * Sends raw payloads through parsing and normalizing, and checks the defaults, the amounts in
 * halalas, which of two rival fields wins and how a broken order is refused. Most cases lay their
 * fields over a minimal valid order; the tests of envelopes and errors call the parser directly.
 */
import { expect, test } from 'vitest'
import { normalizeOnlineOrder, parseOnlineOrder } from './platform-order.ts'

const ITEM = { quantity: 1 }
const ORDER = { id: 'o1', status: 'received', items: [ITEM] }
const read = (fields: object) => normalizeOnlineOrder(parseOnlineOrder({ ...ORDER, ...fields }))

test('what an order leaves out has a plain default', () => {
  // The strict comparison also fails on a key that is present but undefined. So paymentMethod has
  // to be missing, as 7 is no text, and orderNotes too, as a null note alone doesn't create them.
  expect(read({ created_at: 'now', notes: null, payment_method: 7 })).toStrictEqual({
    orderId: 'o1',
    orderNumber: null,
    kind: 'drive-thru',
    vehicleNumber: null,
    tableName: null,
    status: 'received',
    paymentStatus: 'unpaid',
    notes: null,
    createdAt: 'now',
    updatedAt: null,
    unconfirmed: false,
    items: [{ productId: null, productName: 'Item', quantity: 1, unitPriceCents: 0, lineTotalCents: 0 }],
    totalCents: 0,
  })
})

test.each([
  // the declared total goes first, then the lines; a line without a total is its price times its quantity
  [{ total_amount: 0, items: [{ total_price: 12.5 }, { total_price: 7.25 }] }, [1250, 725], 1975],
  [{ items: [{ unit_price: 4, quantity: 3 }] }, [1200], 1200],
  [{ total_amount: 10.005, items: [{ unit_price: 4, total_price: 3.5 }] }, [350], 1001],
])('%o costs %o, together %i', ({ items, ...order }, lines, total) => {
  const { items: found, totalCents } = read({ ...order, items: items.map(item => ({ ...ITEM, ...item })) })
  expect([found.map(({ lineTotalCents }) => lineTotalCents), totalCents]).toEqual([lines, total])
})

// Only the named fields are compared. An empty table name gives way to the code, and an internal
// note that is null, unlike one that is absent, does create orderNotes. A long addition isn't cut.
test.each([
  [
    { orderType: 'dine-in', table_name: '', table_code: 'T1' },
    { kind: 'dine-in', tableName: 'T1' },
  ],
  [{ awaiting_confirmation: 1 }, { unconfirmed: true }],
  [{ awaiting_confirmation: 0 }, { unconfirmed: false }],
  [
    { notes: null, internal_note: null },
    { orderNotes: { customerNote: null, customerMessage: null, internalNote: null } },
  ],
  [
    { items: [{ ...ITEM, manual_addition: ' no\t sugar\r\n\n no ice\u0007 \n' }] },
    { items: [{ manualAddition: 'no sugar، no ice' }] },
  ],
  [
    { items: [{ ...ITEM, manual_addition: 'long '.repeat(99) }] },
    { items: [{ manualAddition: expect.stringMatching(/^(long ?){99}$/) }] },
  ],
  [
    { items: [{ quantity: 150, product_id: '', product_name: null, unit_price: null, total_price: 300 }] },
    { items: [{ quantity: 150, productId: null, productName: 'Item', lineTotalCents: 30_000 }] },
  ],
])('%o is read as %o', (fields, expected) => expect(read(fields)).toMatchObject(expected))

test('an order in an envelope has the items of the envelope', () => {
  const items = [ITEM, ITEM]
  // The envelope's items win only if they are a list: two of them replace the order's one, while a
  // text leaves that in place.
  expect(parseOnlineOrder({ order: ORDER, items }).items).toHaveLength(2)
  expect(parseOnlineOrder({ order: ORDER, items: 'none' }).items).toHaveLength(1)
})

test('every broken rule is named, without what the customer wrote', () => {
  // The addition is itself valid and sits beside two broken fields, so it would show if a message
  // quoted the whole item.
  const broken = { ...ORDER, id: '', items: [{ quantity: 0, manual_addition: 'my secret', unit_price: -1 }] }
  const message = /^ONLINE_ORDER_VALIDATION: id: .+; items\.0\.quantity: .+; items\.0\.unit_price: /
  expect(() => parseOnlineOrder(broken)).toThrow(message)
  expect(() => parseOnlineOrder(broken)).not.toThrow('secret')
  // An empty list holds no order to unwrap, so it reaches the schema as it is and is refused as a
  // whole.
  expect(() => parseOnlineOrder([])).toThrow('ONLINE_ORDER_VALIDATION: ')
})
