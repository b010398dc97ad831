/*
 * Turns short hand-written rows into complete demo sales. A row names its basket, discounts and
 * payments; the lines are priced from the product list, and the sale's totals are sums over those
 * lines. The payments aren't derived, so after a change to a price or a basket they must be made
 * to match the total again. Amounts stay positive for a return too; its kind tells the readers to
 * subtract it.
 */
import { sumOf } from '#common/sum-of.ts'
import { taxFromInclusive } from '#common/vat.ts'
import type { PosSyncProduct, PosSyncSale, PosSyncSaleLine } from '../shop-views.ts'
import { DEMO_BRANCHES } from './demo-branches.ts'
import type { DemoTimes } from './demo-times.ts'

export interface DemoSale extends PosSyncSale {
  /** Why the tax authority rejected its e-invoice. */
  readonly zatcaError?: string
}

type Amounts = Readonly<Record<string, number>>

/**
 * Only the time and the cashier are required from the sale itself. Any other sale field given in a
 * row replaces the default that saleOf would set.
 */
type SaleRow = Pick<DemoSale, 'completedAt' | 'cashierName'> &
  Partial<DemoSale> & {
    /** Quantities by product. */
    readonly basket: Amounts
    /** Off the whole line, by product. */
    readonly off?: Amounts
    /** Amounts by payment method. */
    readonly paid: Amounts
  }

const FIRST_NUMBER = 1048

/** Newest first. */
export function demoSales({ iso, dayIso }: DemoTimes, products: readonly PosSyncProduct[]): DemoSale[] {
  // The rows must stay in order of time, newest first: the recent sales and the customers'
  // balances rely on it and nothing sorts them later.
  const rows: SaleRow[] = [
    {
      completedAt: iso(1, 5),
      cashierName: 'ريم',
      customerName: 'Walk-in',
      basket: { 'p-espresso': 2, 'p-croissant': 2 },
      paid: { card: 3500 },
      zatcaStatus: 'pending',
    },
    {
      completedAt: iso(2, 40),
      cashierName: 'ريم',
      basket: { 'p-karak': 4, 'p-fatayer': 4 },
      paid: { cash: 4800 },
    },
    {
      completedAt: iso(3, 15),
      cashierName: 'خالد',
      invoiceNumber: 'INV-RET-000017',
      kind: 'return',
      basket: { 'p-labneh': 1 },
      paid: { cash: 900 },
    },
    {
      completedAt: iso(5),
      cashierName: 'خالد',
      customerId: 'cu-1',
      customerName: 'نورة الحربي',
      basket: { 'p-milk': 2, 'p-laban': 2, 'p-labneh': 1, 'p-karak': 2 },
      paid: { credit: 4400 },
      zatcaStatus: 'pending',
    },
    {
      completedAt: iso(6, 20),
      cashierName: 'خالد',
      basket: { 'p-dates': 1, 'p-saudi-coffee': 2, 'p-maamoul': 8 },
      off: { 'p-maamoul': 800 },
      paid: { cash: 5000, card: 3300 },
    },
    {
      completedAt: iso(8),
      cashierName: 'خالد',
      customerId: 'cu-2',
      customerName: 'مطعم الجيران',
      basket: { 'p-rice': 2, 'p-milk': 2 },
      paid: { credit: 11_700 },
      zatcaStatus: 'rejected',
      zatcaError: 'BR-KSA-44: The VAT number of the buyer must have 15 digits',
    },
    {
      completedAt: dayIso(1, 18),
      cashierName: 'ريم',
      basket: { 'p-espresso': 1, 'p-saudi-coffee': 1, 'p-labneh': 1 },
      paid: { card: 3000 },
    },
    {
      completedAt: dayIso(1, 13),
      cashierName: 'ماجد',
      branchId: DEMO_BRANCHES[1].id,
      basket: { 'p-rice': 1, 'p-laban': 3 },
      paid: { cash: 7000 },
    },
  ]
  // Counts down, so the newest sale has the highest number: the first row becomes s-1048 with
  // INV-001048, the second s-1047. The return uses up a number for its id but brings its own
  // invoice number.
  return rows.map((row, index) => saleOf(row, FIRST_NUMBER - index, products))
}

function saleOf(row: SaleRow, number: number, products: readonly PosSyncProduct[]): DemoSale {
  // Takes out the row's shorthand, so that the rest holds nothing but sale fields and can be
  // spread into the result.
  const { basket, off = {}, paid, ...rest } = row
  // The lines follow the order of the products, not of the basket. A basket key that matches no
  // product is dropped without an error, and the total comes out too low.
  const lines = products
    .filter(({ id }) => id in basket)
    .map(product => lineOf(product, basket[product.id] ?? 0, off[product.id] ?? 0))
  // The row's own fields are spread last, so that they win over the defaults such as branch, kind
  // and e-invoice status. For the sale with eight maamoul the subtotal is 9100, the discount 800
  // and the total 8300.
  return {
    id: `s-${number}`,
    invoiceNumber: `INV-00${number}`,
    kind: 'sale',
    status: 'completed',
    branchId: DEMO_BRANCHES[0].id,
    subtotalCents: sumOf(lines, line => line.unitPriceCents * line.quantity),
    discountCents: sumOf(lines, line => line.discountCents),
    taxCents: sumOf(lines, line => line.taxCents),
    totalCents: sumOf(lines, line => line.lineTotalCents),
    lines,
    payments: Object.entries(paid).map(([method, amountCents]) => ({ method, amountCents })),
    zatcaStatus: 'accepted',
    ...rest,
  }
}

function lineOf(product: PosSyncProduct, quantity: number, discountCents: number): PosSyncSaleLine {
  // The discount is for the whole line, not for each piece: 8 × 400 - 800 = 2400. Prices include
  // VAT, so the tax is taken out of this amount and not added to it.
  const lineTotalCents = product.sellingPriceCents * quantity - discountCents
  return {
    productId: product.id,
    productName: product.name,
    quantity,
    unitPriceCents: product.sellingPriceCents,
    discountCents,
    taxCents: taxFromInclusive(lineTotalCents, product.taxRateBps),
    lineTotalCents,
  }
}
