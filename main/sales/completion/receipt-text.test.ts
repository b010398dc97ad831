/*
 * Checks the printed receipt character by character, since its columns are made of spaces. Each
 * test completes a real sale through the register and reads the text that comes back with it. One
 * sale shows nearly every optional row, the next shows that a plain sale leaves them out, and the
 * last covers a debt.
 */
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { onAccount, saleInput, type TestLine, type TestSale } from '#main/testing/test-sale.ts'
import {
  addCustomer,
  addOption,
  BUYER_VAT_NUMBER,
  openTestRegister,
  type TestRegister,
} from '../test-register.ts'

const receiptOf = async (shop: TestRegister, cart: TestLine[], fields?: TestSale): Promise<string> =>
  (await shop.request('sales:complete', await saleInput(shop, cart, fields))).receiptText

test('the receipt of a standard invoice with a discount, options and change', async () => {
  using _clock = testClock('2027-03-01T09:05:00') // local time
  const shop = await openTestRegister()
  const { optionId } = await addOption(shop, { name: 'XL', price: 0.5 })
  // Three XL at 0.50 raise a tea to 13.00, so 100 make 1300.00; the bread is 5.75 + 0.50 - 0.75 =
  // 5.50. VAT is rounded per line, 169.57 + 0.72 = 170.29, where rounding it once on the total
  // would give 170.28. The single XL of the bread gets no row, but "XL ×3" does.
  const receipt = await receiptOf(
    shop,
    [
      { productId: shop.tea, quantity: 100, modifiers: [{ optionId, quantity: 3 }], manualAddition: 'Hot' },
      { productId: shop.bread, discount: 0.75, modifiers: [{ optionId }] },
    ],
    {
      customerId: await addCustomer(shop, { vatNumber: BUYER_VAT_NUMBER }),
      payments: [
        { method: 'card', amount: 1300 },
        { method: 'cash', amount: 10 },
      ],
    },
  )
  expect(receipt).toBe(`Tax Invoice / فاتورة ضريبية
--------------------------------
INV-000001
01/03/2027 09:05
Cashier: owner
Customer: Noor
--------------------------------
Bread
1 × 5.75 SAR                  5.50
Tea
100 × 11.50 SAR                  1300.00
  + XL ×3
  + Hot
--------------------------------
Subtotal               1306.25 SAR
Discount               0.75 SAR
Excl. VAT              1135.21 SAR
VAT (included)         170.29 SAR
================================
TOTAL                  1305.50 SAR
CARD                  1300.00 SAR
CASH                  10.00 SAR
Paid                   1310.00 SAR
Change                 4.50 SAR
--------------------------------
Thank you / شكراً لزيارتكم`)
})

test('the receipt of a plain sale names no customer and no discount', async () => {
  const shop = await openTestRegister()
  const receipt = await receiptOf(shop, [{ productId: shop.tea }])
  expect(receipt).toMatch(/^Simplified Tax Invoice \/ فاتورة ضريبية مبسطة\n/)
  expect(receipt).not.toMatch(/Customer|Discount|On account/)
})

test('what stays on the account was not paid', async () => {
  const shop = await openTestRegister()
  // The tea costs 11.50, of which 9.50 is owed and 2.00 is paid, so "Paid" must not include the
  // credit tender.
  const receipt = await receiptOf(shop, [{ productId: shop.tea }], onAccount(await addCustomer(shop), 9.5, 2))
  expect(receipt).toMatch(/Paid {19}2.00 SAR\nOn account {13}9.50 SAR\nChange {17}0.00 SAR/)
})
