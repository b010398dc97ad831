import type { z } from 'zod'
import { fromCents, toCents } from '#common/decimal.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { completeSaleInputSchema } from '#contract/sales.ts'
import type { testClient } from './test-client.ts'

type Client = Pick<ReturnType<typeof testClient>, 'request'>
type SaleInput = z.input<typeof completeSaleInputSchema>

/** One unit at the catalog's price, unless it says otherwise. */
export type TestLine = Partial<SaleInput['lines'][number]> & { readonly productId: string }
export type TestSale = Partial<Omit<SaleInput, 'lines'>>

/** Starts the acting user's shift and returns its id. */
export async function startShift({ request }: Client, openingCash = 0): Promise<string> {
  return (await request('shifts:start', { openingCash })).id
}

/** The payload of "sales:complete". Without `payments`, cash for the lines' prices: options need tenders of their own. */
export async function saleInput(
  { request }: Client,
  cart: readonly TestLine[],
  fields: TestSale = {},
): Promise<SaleInput> {
  const lines: SaleInput['lines'] = []
  let dueCents = -toCents(fields.saleDiscount ?? 0)
  for (const { quantity = 1, ...line } of cart) {
    const unitPrice = line.unitPrice ?? (await request('products:get', line.productId)).sellingPrice
    lines.push({ ...line, quantity, unitPrice })
    dueCents += toCents(unitPrice) * quantity - toCents(line.discount ?? 0)
  }
  const amount = fromCents(Math.max(0, dueCents))
  return { saleType: 'cash', lines, payments: [{ method: 'cash', amount }], ...fields }
}

/** Completes a sale: `await sell(shop, [{ productId: tea, quantity: 2 }])`. */
export async function sell(
  shop: Client,
  cart: readonly TestLine[],
  fields: TestSale = {},
): Promise<SafeSaleSummary> {
  return (await shop.request('sales:complete', await saleInput(shop, cart, fields))).sale
}

/** A ticket's lines as the register loads them. */
export const cartOf = async ({ request }: Client, saleId: string): Promise<TestLine[]> =>
  (await request('sales:get', saleId)).lines.map(({ id, productId, quantity, unitPrice }) => ({
    ticketLineId: id,
    productId,
    quantity,
    unitPrice,
  }))

/** Takes goods of a sale back, for cash unless the fields say otherwise: `await returnGoods(shop, sale, { [tea]: 1 })`. */
export const returnGoods = (
  { request }: Client,
  sale: { readonly id: string },
  quantities: Readonly<Record<string, number>>,
  fields: object = {},
): Promise<SafeSaleSummary> =>
  request('sales:create-return', {
    originalSaleId: sale.id,
    lines: Object.entries(quantities).map(([productId, quantity]) => ({ productId, quantity })),
    reason: 'Not needed',
    refundMethod: 'cash',
    ...fields,
  })

/** Charges more for products of a sale, in cash unless the fields say otherwise. */
export const writeDebitNote = (
  { request }: Client,
  sale: { readonly id: string },
  amounts: Readonly<Record<string, number>>,
  fields: object = {},
): Promise<SafeSaleSummary> =>
  request('sales:create-debit-note', {
    originalSaleId: sale.id,
    lines: Object.entries(amounts).map(([productId, amount]) => ({ productId, amount })),
    reason: 'Charged too little',
    paymentMethod: 'cash',
    ...fields,
  })

/** The fields of a credit sale: `cash` is paid now, and `credit` goes on the account. */
export const onAccount = (customerId: string, credit: number, cash = 0): TestSale => ({
  saleType: 'credit',
  customerId,
  payments: [
    ...(cash > 0 ? [{ method: 'cash', amount: cash } as const] : []),
    { method: 'credit', amount: credit },
  ],
})
