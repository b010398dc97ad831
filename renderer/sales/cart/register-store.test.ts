/*
 * Drives the shared registerStore through its actions and checks what comes out: quantities by
 * line key, totals in cents and the lines of the request. Goods enter either as scanned products
 * through addProduct or as a suspended sale through loadSuspendedSale, and totals() and
 * toCartInput() are worked out from the lines that result. The store belongs to the module, so it
 * is put back to its initial state before each test. The last test builds a candidate line and
 * holds it against the cart limits without adding it.
 */
import { beforeEach, expect, test } from 'vitest'
import { setDirection } from '#renderer/ui/language.ts'
import { EMPTY_BUYER } from '../customers/buyer.ts'
import { cartLimits, limitPassedBy } from './cart-limits.ts'
import { type CartProduct, lineAfterAdding } from './cart-line.ts'
import { registerStore } from './register-store.ts'
import type { SuspendedSale } from './resumed-sale.ts'

/**
 * This is the getter, not a snapshot. Each change replaces the state object, so a state kept from
 * before an action would show old lines.
 */
const cart = registerStore.getState
// setState merges, but the initial state names all the fields, so nothing from the test before
// remains.
beforeEach(() => registerStore.setState(registerStore.getInitialState()))

/**
 * Prices include VAT: at 15%, 11.50 holds 1.50.
 */
const tea: CartProduct = { id: 'tea', sku: 'T', name: 'Tea', sellingPrice: 11.5, taxRate: 15 }
/**
 * The 15% rate is copied from tea, yet category Z makes the VAT nil.
 */
const pills: CartProduct = { ...tea, id: 'pills', sellingPrice: 20, taxCategory: 'Z' }
const mint = { optionId: 'mint', name: 'Mint', quantity: 1, unitPrice: 1.15 }
const milk = { optionId: 'milk', name: 'Milk', quantity: 1, unitPrice: 2.3 }
const teaWith = (...modifiers: (typeof mint)[]) => ({ ...tea, modifiers })
/**
 * Tests compare by key, because the key decides whether two additions share a line.
 */
const quantities = () => Object.fromEntries(cart().lines.map(line => [line.key, line.quantity]))
function add(...products: CartProduct[]) {
  for (const product of products) cart().addProduct(product)
}

// The key lists options in a fixed order, so mint then milk and milk then mint both give
// tea#milk:1|mint:1. An option's quantity is part of the key, so one mint and two mints stay on
// separate lines.
test.each([
  ['the same product', [tea, pills, tea], { tea: 2, pills: 1 }, 'tea'],
  [
    'options in any order',
    [teaWith(mint, milk), teaWith(milk, mint)],
    { 'tea#milk:1|mint:1': 2 },
    'tea#milk:1|mint:1',
  ],
  [
    'other options',
    [tea, teaWith(mint), teaWith({ ...mint, quantity: 2 })],
    { tea: 1, 'tea#mint:1': 1, 'tea#mint:2': 1 },
    'tea#mint:2',
  ],
])('only equal lines merge, and the added one is selected: %s', (_, products, lines, selected) => {
  add(...products)
  expect(quantities()).toEqual(lines)
  expect(cart().selectedLineId).toBe(selected)
})

// Both units are repriced, not just the second: 2 × 10.50 is 21.00, which at 5% holds 1.00 of VAT.
test('a merged line takes the newer price and rate', () => {
  add(tea, { ...tea, sellingPrice: 10.5, taxRate: 5 })
  expect(cart().totals()).toMatchObject({ totalCents: 2100, taxCents: 100 })
})

// The note belongs to the unit it was written for. The next tea therefore opens tea#1, and the one
// after it merges there, as that line has no note.
test('a line with a manual addition takes no further units', () => {
  add(tea)
  cart().setManualAddition('tea', ' no sugar ')
  add(tea, tea)
  expect(quantities()).toEqual({ tea: 1, 'tea#1': 2 })
  expect(
    cart()
      .toCartInput()
      .map(line => line.manualAddition),
  ).toEqual(['no sugar', undefined])
})

// tea 11.50 with 1.50 of VAT, and zero-rated pills 20.00
test.each<[string, () => void, number[], number]>([
  ['nothing', () => {}, [1150, 2000], 150],
  ['a quantity', () => cart().setQuantity('tea', 3), [3450, 2000], 450],
  ['a quantity below 1', () => cart().setQuantity('tea', 0), [1150, 2000], 150],
  ['an unknown line', () => cart().setQuantity('gone', 3), [1150, 2000], 150],
  ['a line discount', () => cart().setLineDiscount('tea', 2.3), [920, 2000], 120],
  ['a discount above the line', () => cart().setLineDiscount('tea', 50), [0, 2000], 0],
  ['a sale discount', () => cart().setSaleDiscount(6.3), [920, 1600], 120],
  ['an exempt line', () => cart().setLineTax('tea', 'E', null), [1150, 2000], 0],
  ['options', () => add(teaWith({ ...mint, quantity: 2 })), [1150, 2000, 1380], 330],
  [
    'a newer price of an option',
    () => add(teaWith(mint), teaWith(milk, { ...mint, unitPrice: 0 })),
    [1150, 2000, 1150, 1380],
    480,
  ],
])('the totals follow %s', (_, change, lineTotals, taxCents) => {
  // Each case starts from these two lines, so an expected list longer than two means that the
  // change opened new lines.
  add(tea, pills)
  change()
  expect(
    cart()
      .totals()
      .lines.map(line => line.lineTotalCents),
  ).toEqual(lineTotals)
  // VAT is taken from what is left after discounts. A sale discount of 6.30 on 31.50 is a fifth,
  // spread over both lines: tea falls to 9.20 with 1.20 of VAT, pills to 16.00 with none. In the
  // last case mint at 0 also reprices the mint line added before it, so that line drops from 12.65
  // to 11.50 and the VAT is 1.50 + 1.50 + 1.80.
  expect(cart().totals().taxCents).toBe(taxCents)
})

test('the request carries no negative discount, and of an option only its id and quantity', () => {
  add(teaWith(mint))
  cart().setLineDiscount('tea#mint:1', -5)
  cart().setSaleDiscount(-5)
  expect(cart().saleDiscount).toBe(0)
  // The strict comparison also fails on keys that are present but undefined, so an untouched tax
  // category or an empty note must be absent altogether.
  expect(cart().toCartInput()).toStrictEqual([
    {
      productId: 'tea',
      quantity: 1,
      unitPrice: 11.5,
      discount: 0,
      modifiers: [{ optionId: 'mint', quantity: 1 }],
    },
  ])
})

// Pills start as Z without a code. Choosing exactly that again is no change and sends nothing,
// while adding a code sends both fields. A code that doesn't fit the category is replaced under E
// and becomes null under S.
test.each([
  ['Z', null, undefined, undefined],
  ['Z', 'VATEX-SA-32', 'Z', 'VATEX-SA-32'],
  ['E', 'VATEX-SA-32', 'E', 'VATEX-SA-29'],
  ['S', 'VATEX-SA-35', 'S', null],
] as const)(
  'a zero-rated line set to %s %s sends the VAT %s %s',
  (category, code, sentCategory, sentCode) => {
    add(pills)
    cart().setLineTax('pills', category, code)
    const [line] = cart().toCartInput()
    expect([line?.taxCategory, line?.taxExemptionCode]).toEqual([sentCategory, sentCode])
  },
)

// Pills were added last and so are selected. As a line remains, the cart isn't cleared and the
// note survives.
test('removing a line ends only its own selection', () => {
  add(tea, pills)
  cart().setOrderNote('for the manager')
  cart().removeLine('tea')
  expect(cart()).toMatchObject({ selectedLineId: 'pills', orderNote: 'for the manager' })
})

test('whoever comes after a cart was emptied line by line gets a new ticket', () => {
  registerStore.setState({ orderType: 'takeaway', lastCompletedSaleId: 's0' })
  cart().setSaleType('credit')
  cart().setCustomer({ id: 'c1', name: 'Layla' })
  // The cart is still empty, so no line matches and removeLine returns before it could clear
  // anything.
  cart().removeLine('tea')
  expect(cart().customerId).toBe('c1') // chosen before the first scan
  add(tea)
  cart().setSaleDiscount(5)
  cart().setOrderNote('for the manager')
  registerStore.setState({ buyer: EMPTY_BUYER })
  cart().removeLine('tea')
  // Removing the only line goes through clearCart. Order type is carried over because the cart has
  // no order label, and the last completed id because it isn't part of what a new ticket resets.
  expect(cart()).toEqual({
    ...registerStore.getInitialState(),
    orderType: 'takeaway',
    lastCompletedSaleId: 's0',
  })
})

// An empty cart would otherwise drop the link to sale s1. The refused removal only raises
// keepsLastLine, and adding goods lowers it. An explicit clearCart still leaves the ticket.
test('the ticket of an online order keeps its last line until there is another', () => {
  cart().loadSuspendedSale({ ...ticket, lines: [saved] })
  cart().removeLine('tea')
  expect(cart()).toMatchObject({ activeSaleId: 's1', lines: [{ key: 'tea' }], keepsLastLine: true })
  add(pills)
  expect(cart().keepsLastLine).toBe(false)
  cart().removeLine('tea')
  expect(cart()).toMatchObject({ activeSaleId: 's1', lines: [{ key: 'pills' }], keepsLastLine: false })
  cart().clearCart()
  expect(cart().activeSaleId).toBeNull()
})

test('going back to a cash sale drops the customer', () => {
  cart().setCustomer({ id: 'c1', name: 'Layla' })
  cart().setSaleType('credit')
  expect(cart().customerId).toBe('c1')
  cart().setSaleType('cash')
  expect(cart()).toMatchObject({ customerId: null, customerName: null })
})

/**
 * Category and code become the resumed line's defaults, so they count as unchanged until the
 * cashier sets others.
 */
const saved: SuspendedSale['lines'][number] = {
  id: 'line',
  productId: 'tea',
  productSku: 'T',
  productName: 'Tea',
  quantity: 2,
  unitPrice: 10,
  discount: 0,
  taxRate: 0,
  taxCategory: 'Z',
  taxExemptionCode: 'VATEX-SA-32',
  modifiers: [],
}
/**
 * Without an option id and at no charge, this is a typed note, which the cart keeps as the line's
 * manual addition.
 */
const free = { optionId: null, name: 'No sugar', quantity: 1, unitPrice: 0 }
/**
 * The discount of 3.30 already contains the second line's 1.10, which leaves 2.20 for the sale as
 * a whole. The bracketed tags in the notes are not part of the cashier's note.
 */
const ticket: SuspendedSale = {
  id: 's1',
  saleType: 'credit',
  customer: { id: 'c1', name: 'Layla' },
  discount: 3.3,
  notes: '[dine-in][T4]\n call back ',
  lines: [
    saved,
    { ...saved, discount: 1.1 },
    { ...saved, modifiers: [{ ...free, name: 'Fee', unitPrice: 3 }, mint, free] },
  ],
}

test('a resumed sale keeps its lines apart, counts their discounts once, and sends no VAT change', () => {
  add(pills)
  cart().setLastCompletedSaleId('s0')
  cart().loadSuspendedSale(ticket)
  // The first two lines are alike and would share a key, so the second gets a suffix instead of
  // merging. The pills scanned before are gone.
  expect(quantities()).toEqual({ tea: 2, 'tea#1': 2, 'tea#mint:1': 2 })
  expect(cart().lines[2]).toMatchObject({ modifiers: [mint], manualAddition: 'No sugar' })
  expect(cart()).toMatchObject({
    activeSaleId: 's1',
    customerId: 'c1',
    saleDiscount: 2.2,
    orderNote: 'call back',
    selectedLineId: null,
    lastCompletedSaleId: null,
  })
  // The lines come to 20.00, 20.00 and 2 × 11.15, together 62.30, less 3.30 is 59.00. Counting the
  // line discount twice would give 57.90.
  expect(cart().totals()).toMatchObject({ discountCents: 330, totalCents: 5900 })
  expect(
    cart()
      .toCartInput()
      .filter(line => line.taxCategory),
  ).toEqual([])
})

test.each([
  ['ltr', 'Tea', 'Mint'],
  ['rtl', 'شاي', 'نعناع'],
] as const)(
  'a sale resumed on a screen in %s names its goods and options as a scan does',
  (direction, name, option) => {
    // Has to come before loading, because names are chosen once, when the lines are built.
    setDirection(direction)
    const modifiers = [{ ...mint, nameAr: 'نعناع' }]
    cart().loadSuspendedSale({ ...ticket, lines: [{ ...saved, productNameAr: 'شاي', modifiers }] })
    expect(cart().lines).toMatchObject([{ name, modifiers: [{ name: option }] }])
  },
)

const car = { label: 'سيارة 4', orderType: 'takeaway', tableId: null, tableCode: null } as const

// The saved line's id travels in the request as ticketLineId. Because the cart has an order label,
// clearing resets the order type too, unlike a cart begun at the counter.
test('the ticket of an online order says whose it is, and leaves the next customer neither name nor order type', () => {
  cart().loadSuspendedSale({ ...ticket, lines: [saved] }, car)
  expect(cart()).toMatchObject({ orderLabel: 'سيارة 4', orderType: 'takeaway', tableId: '' })
  expect(cart().toCartInput()).toMatchObject([{ ticketLineId: 'line' }])
  cart().clearCart()
  expect(cart()).toMatchObject({ orderLabel: null, orderType: 'dine-in' })
})

// The ticket had two teas and two soups. One tea and the pills came on top and the soup was
// removed, so only 1 tea and 1 pills are left over. The ticket's discount goes with the ticket.
test('once the order is paid elsewhere, what was added to it stays as the same customer’s new cart', () => {
  cart().loadSuspendedSale({ ...ticket, lines: [saved, { ...saved, productId: 'soup' }] }, car)
  add(tea, pills)
  cart().removeLine('soup')
  registerStore.setState({ ticketEnd: { en: 'Paid', ar: 'مدفوع' } })
  cart().keepAddedLines()
  expect(quantities()).toEqual({ tea: 1, pills: 1 })
  expect(cart()).toMatchObject({
    activeSaleId: null,
    ticketEnd: null,
    customerId: 'c1',
    saleDiscount: 0,
    orderLabel: 'سيارة 4',
    orderType: 'takeaway',
  })
})

test('clearing leaves nothing of the sale but the id of the last completed one', () => {
  cart().loadSuspendedSale(ticket)
  cart().selectLine('tea')
  // Set after loading, since loading a sale resets this id to null.
  cart().setLastCompletedSaleId('s1')
  cart().clearCart()
  expect(cart()).toEqual({ ...registerStore.getInitialState(), lastCompletedSaleId: 's1' })
})

// The limits themselves are allowed: 10,000 units, 500 lines, and 999,999,999.99 when alone.
// Beside 500 lines a new key makes 501, but p7 replaces a line already there. Beside a single tea,
// the highest price goes over the amount.
test.each([
  [0, { quantity: 10_000 }, undefined],
  [0, { quantity: 10_001 }, cartLimits.quantity],
  [499, {}, undefined],
  [500, {}, cartLimits.lines],
  [500, { key: 'p7', quantity: 2 }, undefined],
  [0, { unitPrice: 999_999_999.99 }, undefined],
  [1, { unitPrice: 999_999_999.99 }, cartLimits.amount],
])('beside %i lines, a line with %o passes the limit %o', (count, change, limit) => {
  // Distinct ids keep the teas from merging, so count is really the number of lines.
  add(...Array.from({ length: count }, (_, index) => ({ ...tea, id: `p${index}` })))
  expect(limitPassedBy({ ...lineAfterAdding(tea, []), ...change }, cart().lines)).toBe(limit)
})
