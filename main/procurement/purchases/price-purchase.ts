/*
 * Turns a purchase request into amounts in whole cents, without writing anything. Products are
 * read first, then the totals are calculated, then each line gets its recoverable VAT, its cost
 * and its batch dates. Payments are checked last, against the finished total. Whatever can't be
 * accepted is thrown as a refusal, so a caller that gets a result has amounts that fit together.
 */
import { and, desc, eq, sql } from 'drizzle-orm'
import type { CartLine, PricedLine } from '#common/cart-totals.ts'
import { MAX_AMOUNT, toCents } from '#common/decimal.ts'
import { productLabel } from '#common/product-display-name.ts'
import { calculatePurchaseTotals } from '#common/purchase-totals.ts'
import { sumOf } from '#common/sum-of.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { CompletePurchaseInput, PurchaseLineInput } from '#contract/purchases.ts'
import type { SupplierProfile } from '#contract/suppliers.ts'
import { type BatchDates, checkBatchDates } from '#main/catalog/index.ts'
import { productBarcodes, products, units } from '#main/catalog/tables.ts'
import { type Handled, mustExist, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { type LineCost, recoverableShare, withCosts } from './line-costs.ts'

/** Larger purchases would soon overflow the sums over all of them, and none can be deleted. */
const MAX_PURCHASE_CENTS = 10 * toCents(MAX_AMOUNT)

/**
 * An inactive product gives no row, just like an unknown one. The units are left-joined, so a
 * product without a unit is still found.
 */
const selectActiveProduct = prepared((db, productId: Slot<string>) => {
  const { id, sku, name, nameAr, description } = products
  const { sellingPriceCents, taxRateBps, taxCategory, trackExpiry } = products
  // Used as a single value, this subquery yields its first row in SQLite, so the order decides:
  // the primary barcode, else the lowest. With 111 and a primary 628, it is 628. Without any
  // barcode the value is null.
  const firstBarcode = db
    .select({ barcode: productBarcodes.barcode })
    .from(productBarcodes)
    .where(eq(productBarcodes.productId, productId))
    .orderBy(desc(productBarcodes.isPrimary), productBarcodes.barcode)
  return db
    .select({
      id,
      sku,
      name,
      nameAr,
      description,
      sellingPriceCents,
      taxRateBps,
      taxCategory,
      trackExpiry,
      unitName: units.name,
      barcode: sql<string | null>`${firstBarcode}`,
    })
    .from(products)
    .leftJoin(units, eq(units.id, products.unitId))
    .where(and(eq(id, productId), eq(products.isActive, true)))
})
type BoughtProduct = NonNullable<ReturnType<typeof selectActiveProduct.get>>

export interface BoughtLine extends PricedLine, LineCost {
  readonly product: BoughtProduct
  readonly vatRecoveryBps: number
  readonly batch: BatchDates
}

export type PricedPurchase = ReturnType<typeof pricePurchase>

/** Works out every amount of a purchase. The prices are the request's: the catalog gives only the VAT. */
export function pricePurchase(
  db: Reader,
  input: CompletePurchaseInput,
  supplier: SupplierProfile | undefined,
) {
  // Reading the products comes first, so an unavailable product is reported before any problem
  // with the amounts.
  const requested = input.lines.map(line => ({ line, product: productOf(db, line) }))
  // The sum is taken before discounts, so a large discount can't bring an oversized purchase under
  // the limit.
  if (sumOf(input.lines, line => toCents(line.unitPrice) * line.quantity) > MAX_PURCHASE_CENTS)
    throw refusal(failureMessages.amountTooLarge)
  const totals = calculatePurchaseTotals(
    input,
    requested.map(({ product }) => product),
    supplier,
  )

  const { additionalCostCents, additionalTaxCents } = totals
  // A missing recovery rate is refused only where there is VAT to recover. The fallback to 0 below
  // is therefore reached only when the tax is 0, and can't hide a forgotten rate.
  if (additionalTaxCents > 0 && input.additionalVatRecoveryBps === undefined)
    throw refusal(procurementMessages.costRecoveryMissing)
  const additionalRecoverableTaxCents = recoverableShare(
    additionalTaxCents,
    input.additionalVatRecoveryBps ?? 0,
  )

  // The totals keep the order of the request's lines, which is why the index can join them. The
  // requested line travels along for the batch check and is dropped after it.
  const taxed = requested.map(({ line, product }, index) => {
    const priced = mustExist(totals.lines[index])
    if (priced.taxCents > 0 && line.vatRecoveryBps === undefined)
      throw refusal(procurementMessages.lineRecoveryMissing)
    return { ...priced, product, vatRecoveryBps: line.vatRecoveryBps ?? 0, requested: line }
  })
  // What is shared out is the additional cost plus the part of its VAT that can't be recovered:
  // 10.00 + 1.50 - 0.75 = 10.75.
  const lines = withCosts(
    taxed,
    additionalCostCents + additionalTaxCents - additionalRecoverableTaxCents,
  ).map(({ requested, ...line }): BoughtLine => {
    const { trackExpiry } = line.product
    return {
      ...line,
      batch: checkBatchDates(requested, { trackExpiry, productName: productLabel(line.product) }),
    }
  })

  const amountPaidCents = sumOf(input.payments, payment => toCents(payment.amount))
  // Paying the exact total is allowed, so the amount due can be 0 but not negative.
  if (amountPaidCents > totals.totalCents) throw refusal(procurementMessages.paymentAbovePurchase)
  // The total already includes the additional cost and its VAT, whereas the tax of the lines
  // doesn't and has it added here: 8.47 + 1.50 = 9.97.
  const amounts = {
    subtotalCents: totals.subtotalCents,
    discountCents: totals.discountCents,
    additionalCostCents,
    additionalTaxCents,
    additionalRecoverableTaxCents,
    taxCents: totals.taxCents + additionalTaxCents,
    totalCents: totals.totalCents,
    amountPaidCents,
  }
  return { amounts, lines, dueCents: totals.totalCents - amountPaidCents }
}

type RequestedLine = Handled<
  PurchaseLineInput,
  keyof CartLine | 'ticketLineId' | 'vatRecoveryBps' | 'producedAt' | 'expiresAt' | 'batchNumber'
>

/**
 * Modifiers are refused because a purchase takes the product as it is, without options.
 */
function productOf(db: Reader, line: RequestedLine): BoughtProduct {
  const product = selectActiveProduct.get(db, line.productId)
  if (!product) throw notFound(saleMessages.productsUnavailable)
  if (line.modifiers.length > 0) throw refusal(procurementMessages.purchaseWithOptions)
  return product
}
