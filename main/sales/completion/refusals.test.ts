/*
 * Pins down which sales are refused, with which message and in which order. The main test starts
 * from one cart that breaks many rules at once and mends one fault per round, so each message
 * proves that its rule is checked before those still broken. Comparing all rows before and after
 * shows that a refusal leaves no trace in the database. The shorter tests cover cases that don't
 * fit into that chain.
 */
import { expect, test } from 'vitest'
import { MAX_AMOUNT } from '#common/decimal.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift, type TestLine, type TestSale } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { addCustomer, addOption, openTestRegister } from '../test-register.ts'

test('a cart with every fault is refused for one after the other, and no refusal writes or uses a number', async () => {
  const shop = await openTestRegister()
  const { db, tea } = shop
  const cups = await createProduct(shop, { itemKind: 'supply' })
  const withdrawn = await createProduct(shop, { isActive: false })
  const { optionId } = await addOption(shop, { name: 'Mint', isActive: false })
  const customerId = await addCustomer(shop, { creditLimit: 10.49 })
  await shop.request('shifts:update-settings', { requireShiftForSales: true })
  await shop.signIn('sami')

  // One cent below the catalog price of 11.50 and one cent of discount are the smallest deviations
  // that must be noticed. The cart holds this very object, so a later change to it reaches the
  // next attempt.
  const line: TestLine = {
    productId: tea,
    unitPrice: 11.49,
    discount: 0.01,
    taxCategory: 'Z',
    modifiers: [{ optionId }],
  }
  // The bad products stand in reverse order of their mending, because each mend pops the last
  // line: first the unknown one, then the withdrawn one, then the supply item.
  const cart: TestLine[] = [
    line,
    ...[cups, withdrawn, 'unknown'].map(productId => ({ productId, unitPrice: 0 })),
  ]
  const sale: TestSale = {
    saleId: 'unknown',
    saleType: 'credit',
    customerId: 'unknown',
    saleDiscount: 0.01,
    kindOverride: 'standard',
    payments: [
      { method: 'cash', amount: 1 },
      { method: 'credit', amount: 10.5 },
    ],
  }
  // Returns a function, so that the target changes when the fault is mended and not while the
  // table is being built.
  const change =
    <Target extends object>(target: Target, fields: Partial<Target>) =>
    () =>
      Object.assign(target, fields)
  // The order of the rows is the order of the rules, so a rule that moves in the code has to move
  // here. The credit tender of 10.50 passes the limit of 10.49 by one cent. Once the sale is a
  // cash sale, 1.00 in cash and 10.50 on credit no longer pay for 11.50, though they add up to it.
  const faults: [code: string, message: string, mend: () => unknown][] = [
    ['VALIDATION_FAILED', 'An active shift is required before performing sales.', () => startShift(shop)],
    ['AUTH_FORBIDDEN', 'You do not have permission to apply discounts.', change(line, { discount: 0 })],
    ['AUTH_FORBIDDEN', 'You do not have permission to apply discounts.', change(sale, { saleDiscount: 0 })],
    ['AUTH_NOT_FOUND', 'One or more products are unavailable.', () => cart.pop()],
    ['AUTH_NOT_FOUND', 'One or more products are unavailable.', () => cart.pop()],
    ['VALIDATION_FAILED', 'A supply item cannot be sold.', () => cart.pop()],
    [
      'AUTH_FORBIDDEN',
      'You do not have permission to change the VAT of a line.',
      // naming the product's own category needs no permission
      change(line, { taxCategory: 'S', taxExemptionCode: 'VATEX-SA-32' }),
    ],
    [
      'VALIDATION_FAILED',
      'Submitted price for Tea does not match the catalog price.',
      change(line, { unitPrice: 11.5 }),
    ],
    ['AUTH_NOT_FOUND', 'One or more modifiers are unavailable.', change(line, { modifiers: [] })],
    ['VALIDATION_FAILED', 'Credit sales require a customer.', change(sale, { customerId })],
    ['VALIDATION_FAILED', 'Customer credit limit would be exceeded.', change(sale, { saleType: 'cash' })],
    [
      'VALIDATION_FAILED',
      'Standard tax invoices require a valid buyer VAT number (15 digits starting and ending with 3).',
      change(sale, { kindOverride: undefined }),
    ],
    [
      'VALIDATION_FAILED',
      'Payment amount is less than the sale total.',
      change(sale, { payments: [{ method: 'card', amount: 11.5 }] }),
    ],
    ['VALIDATION_FAILED', 'Suspended sale could not be resumed.', change(sale, { saleId: null })],
  ]
  for (const [code, message, mend] of faults) {
    // Taken anew in each round, because a mend may write rows itself, as starting a shift does.
    const before = allRows(db)
    await expect(sell(shop, cart, sale)).rejects.toMatchObject({ code, message })
    expect(allRows(db), message).toEqual(before)
    await mend()
  }
  // The first number is still free after all the refusals, and 11.50 contains 1.50 of VAT.
  expect(await sell(shop, cart, sale)).toMatchObject({ invoiceNumber: 'INV-000001', total: 11.5, tax: 1.5 })
})

// The refusal names the cashier's id, here the system user that acts when a shop has no staff.
test('the system user of a shop without accounts cannot sell', async () => {
  const shop = await openTestShop({ staff: {} })
  await expect(sell(shop, [{ productId: await createProduct(shop) }])).rejects.toThrow(
    'Cashier session is no longer valid (cashier=system). Please log out and log in again.',
  )
})

// The limit is MAX_TENDERS_IN_SALE times MAX_AMOUNT, so eleven units at MAX_AMOUNT pass it as long
// as a sale takes fewer than eleven tenders. The owner may set prices, so the price itself isn't
// what is refused.
test('a sale too large for the sums of a shift is refused', async () => {
  const shop = await openTestRegister()
  const cart = [{ productId: shop.tea, quantity: 11, unitPrice: MAX_AMOUNT }]
  const customerId = await addCustomer(shop)
  await expect(
    sell(shop, cart, { saleType: 'credit', customerId, payments: [{ method: 'credit', amount: 0 }] }),
  ).rejects.toThrow(failureMessages.amountTooLarge.en)
})

// The credit tender covers the rest, 11.50 or 11.49, so both sales are fully settled and the card
// amount alone decides.
test.each([0, 0.01])('of a credit sale, %d by card is recorded only if it is something', async amount => {
  const shop = await openTestRegister()
  const customerId = await addCustomer(shop)
  const payments = [
    { method: 'card' as const, amount },
    { method: 'credit' as const, amount: 11.5 - amount },
  ]
  const sale = sell(shop, [{ productId: shop.tea }], { saleType: 'credit', customerId, payments })
  if (amount > 0) expect(await sale).toMatchObject({ payments: [{ method: 'card', amount }, {}] })
  else await expect(sale).rejects.toThrow(saleMessages.nothingByCard.en)
})

test('an unknown sale is not found', async () => {
  const { request } = await openTestShop()
  await expect(request('sales:get', 'unknown')).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
    message: 'The requested sale was not found.',
  })
})
