/*
 * Checks which tax category the platform's fee line and the line for unknown dishes get, depending
 * on the products that the shop has active. Each test opens a shop with one exempt product,
 * changes the set of products, records an order of 19.99 and reads the sale back. Of that amount
 * 11.50 is the known dish, 3.33 the unknown one, and the remaining 5.16 the fee.
 */
import { expect, test } from 'vitest'
import { ONLINE_FEES_SKU } from '#common/online-fees.ts'
import { UNMATCHED_ITEMS_SKU } from '#common/unmatched-items.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { cartOf, sell, startShift } from '#main/testing/test-sale.ts'
import { item, openPlatformShop, orderOf } from './test-platform-order.ts'

const RENT = { taxCategory: 'E', taxExemptionCode: 'VATEX-SA-30' } as const
const EXPORT = { taxCategory: 'Z', taxExemptionCode: 'VATEX-SA-32' } as const
const STANDARD = { taxCategory: 'S', taxExemptionCode: null } as const

/** An order of one dish that the shop knows, one that it doesn't, and a fee. */
const orderWithFee = (onlineOrderId: string) => ({
  ...orderOf(item('Juice', 1150), item('Wrap', 333)),
  onlineOrderId,
  totalCents: 1999,
})

async function openShopWithoutVat() {
  const shop = await openPlatformShop()
  await startShift(shop)
  // Disables the products that exist so far, so that the juice created next is the only active one
  // and its tax category alone decides.
  shop.db.execute(`UPDATE "Product" SET "isActive" = 0`)
  const juice = await createProduct(shop, { name: 'Juice', sellingPrice: 11.5, ...RENT })
  return {
    ...shop,
    juice,
    /** How the sale's lines are taxed, by SKU, and what it comes to. */
    async vatOf(saleId: string) {
      const { lines, tax, total } = await shop.request('sales:get', saleId)
      const vatOn = (sku: string) => {
        // A missing line yields two undefined fields instead of a crash, and the comparison with
        // an expected category then fails.
        const { taxCategory, taxExemptionCode } = lines.find(({ productSku }) => productSku === sku) ?? {}
        return { taxCategory, taxExemptionCode }
      }
      return { fees: vatOn(ONLINE_FEES_SKU), unknown: vatOn(UNMATCHED_ITEMS_SKU), tax, total }
    },
    lacksVatNumber: () => shop.request('printing:lacks-vat-number'),
  }
}

test('a shop that charges no VAT charges none on fees and unknown dishes, and is asked for no VAT number', async () => {
  const shop = await openShopWithoutVat()
  const { record, vatOf, lacksVatNumber } = shop
  const first = await record(orderWithFee('order-1'))
  const untaxed = { fees: RENT, unknown: RENT, tax: 0, total: 19.99 }
  expect(await vatOf(first.saleId)).toEqual(untaxed)
  expect(await lacksVatNumber()).toBe(false)

  // from the first taxed dish on, also for the products that exist by now
  const soup = await createProduct(shop, { name: 'Soup' })
  // One exempt and one standard product are now active, and the standard one prevails. The
  // expected tax of 1.1 is 15% contained in the prices, rounded line by line: 0.43 of 3.33 and
  // 0.67 of 5.16. The juice stays exempt and adds nothing.
  const taxed = await record(orderWithFee('order-2'))
  expect(await vatOf(taxed.saleId)).toEqual({ fees: STANDARD, unknown: STANDARD, tax: 1.1, total: 19.99 })
  expect(await lacksVatNumber()).toBe(true)

  // a ticket goes by the products when it is paid
  const ticket = shop.open(orderWithFee('order-3'))
  // The order matters: the ticket was opened while the soup was active, and the soup goes before
  // payment. The sale must come out untaxed, although it would have been taxed when opened.
  await shop.request('products:disable', soup)
  await sell(shop, await cartOf(shop, ticket), { saleId: ticket })
  expect(await vatOf(ticket)).toEqual(untaxed)
})

test('where the products differ, fees are taxed as most of them are', async () => {
  const shop = await openShopWithoutVat()
  // Two export products against the one exempt juice, so the majority is zero-rated.
  for (const name of ['Dates', 'Honey']) await createProduct(shop, { name, ...EXPORT })
  const { saleId } = await shop.record(orderWithFee('order-1'))
  expect(await shop.vatOf(saleId)).toMatchObject({ fees: EXPORT, unknown: EXPORT, tax: 0 })
})

test('a shop that sells nothing of its own yet charges VAT', async () => {
  const shop = await openShopWithoutVat()
  // The juice was the last active product. With nothing left to go by, the standard category is
  // expected.
  await shop.request('products:disable', shop.juice)
  const { saleId } = await shop.record(orderWithFee('order-1'))
  expect(await shop.vatOf(saleId)).toMatchObject({ fees: STANDARD, unknown: STANDARD })
  expect(await shop.lacksVatNumber()).toBe(true)
})
