/*
 * Checks return quotes against a test register, where a tea costs 11.50. The tests sell teas in
 * cash, by card or on account, then compare the quoted total, debt and refund methods as returns
 * and payments change them. Steps within a test build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { onAccount, returnGoods, sell, startShift } from '#main/testing/test-sale.ts'
import { addCustomer, openTestRegister } from '../test-register.ts'

async function openCounter() {
  const shop = await openTestRegister()
  // A quantity of 0 sends no lines, which quotes how the sale was paid without returning goods.
  const quote = ({ id }: SafeSaleSummary, quantity: number) =>
    shop.request('sales:quote-return', {
      originalSaleId: id,
      lines: quantity > 0 ? [{ productId: shop.tea, quantity }] : [],
    })
  return { ...shop, quote, twoTeas: [{ productId: shop.tea, quantity: 2 }] }
}

test('a return is quoted with how its sale was paid, and proposes the way that most of it came', async () => {
  const shop = await openCounter()
  const { quote, twoTeas } = shop
  // The customer hands over 50 for 23, and the 27 given as change must not count as paid.
  const withChange = await sell(shop, twoTeas, { payments: [{ method: 'cash', amount: 50 }] })
  expect(await quote(withChange, 0)).toMatchObject({ total: 0, paid: [{ method: 'cash', amount: 23 }] })
  // Of the 30 tendered, 7 is change and comes off the cash, leaving 3 in cash against 20 by card.
  const mostlyByCard = await sell(shop, twoTeas, {
    payments: [
      { method: 'card', amount: 20 },
      { method: 'cash', amount: 10 },
    ],
  })
  expect(await quote(mostlyByCard, 1)).toMatchObject({
    total: 11.5,
    paid: [
      { method: 'cash', amount: 3 },
      { method: 'card', amount: 20 },
    ],
    refundMethod: 'card',
  })
})

test('what is still owed for the sale is lowered first', async () => {
  const shop = await openCounter()
  const { quote, twoTeas, request, tea } = shop
  const customerId = await addCustomer(shop)
  // Puts 17.25 of the 23 on the customer's account and takes 5.75 in cash.
  const sale = await sell(shop, twoTeas, onAccount(customerId, 17.25, 5.75))
  expect(await quote(sale, 1)).toMatchObject({
    paid: [
      { method: 'cash', amount: 5.75 },
      { method: 'credit', amount: 17.25 },
    ],
    owed: 17.25,
    refundMethod: 'credit',
    refundMethods: ['credit'],
    returnable: { [tea]: 2 },
  })
  // Two teas come to 23, more than the 17.25 owed on this sale and on the whole account, so credit
  // is not offered.
  const restInMoney = { refundMethod: 'cash', refundMethods: ['cash', 'card'] }
  expect(await quote(sale, 2)).toMatchObject({ total: 23, owed: 17.25, ...restInMoney })

  // the account takes more than this sale's part once the customer owes for another
  await sell(shop, twoTeas, onAccount(customerId, 23))
  // The balance falls from 40.25 to 28.75, and this sale's part from 17.25 to 5.75. Another 11.50
  // no longer fits that part but still fits the balance, so credit becomes a choice.
  await returnGoods(shop, sale, { [tea]: 1 }, { refundMethod: 'credit' })
  expect(await quote(sale, 1)).toMatchObject({
    owed: 5.75,
    refundMethod: 'cash',
    refundMethods: ['cash', 'card', 'credit'],
    returnable: { [tea]: 1 },
  })
  // Clears the whole account, which caps what is owed for this sale at 0 although no return took
  // off the last 5.75.
  await request('customers:record-payment', { customerId, amount: 28.75, method: 'cash' })
  expect(await quote(sale, 1)).toMatchObject({ owed: 0, ...restInMoney })
})

test('the quote is what the return gives back, and says whether a shift will count it', async () => {
  const shop = await openCounter()
  const { quote, tea } = shop
  // Three teas at 34.50 less 4.50 make 30, so each unit goes back at 10.
  const sale = await sell(shop, [{ productId: tea, quantity: 3, discount: 4.5 }])
  for (const total of [10, 10, 10]) {
    const quoted = await quote(sale, 1)
    expect(quoted).toMatchObject({ total, isInShift: false })
    expect(await returnGoods(shop, sale, { [tea]: 1 })).toMatchObject({ total: quoted.total })
  }
  // All three units are back, so a fourth is refused with the product's name in the message.
  await expect(quote(sale, 1)).rejects.toThrow('Tea')
  await startShift(shop)
  expect(await quote(sale, 0)).toMatchObject({ isInShift: true })
})
