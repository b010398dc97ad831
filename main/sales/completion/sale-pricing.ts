/*
 * Turns a submitted cart into totals in cents, reading products, the VAT rate and modifiers from
 * the database. Permission checks are woven between the reads, so their order decides which
 * refusal a cart with several faults gets. A cashier without the permissions may still repeat what
 * a ticket was opened with. The arithmetic itself is left to calculateCartTotals, which gets the
 * products in the order of the cart's lines.
 */
import { eq } from 'drizzle-orm'
import {
  type CartLine,
  type CartTotals,
  calculateCartTotals,
  type ModifierSnapshot,
  type PricingProduct,
} from '#common/cart-totals.ts'
import { MAX_AMOUNT, toCents } from '#common/decimal.ts'
import { ONLINE_ONLY_SKUS } from '#common/online-only.ts'
import { arabicNameOf } from '#common/product-description.ts'
import { productLabel } from '#common/product-display-name.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthDomainError, notFound, refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { type CartLineInput, type CompleteSaleInput, MAX_TENDERS_IN_SALE } from '#contract/sales.ts'
import { reasonForNoVat } from '#main/catalog/index.ts'
import { modifierOptions, products } from '#main/catalog/tables.ts'
import { findRow, type Handled, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { uniformVatBps } from '#main/settings/index.ts'

/** What the most tenders can pay. Larger sales on account would overflow the sums of their shift, which couldn't end. */
const MAX_SALE_CENTS = MAX_TENDERS_IN_SALE * toCents(MAX_AMOUNT)

type Cart = Pick<CompleteSaleInput, 'lines' | 'saleDiscount'>

interface LoadedLine {
  /**
   * Handled lists the fields of a cart line that this code deals with.
   */
  readonly line: Handled<CartLineInput, keyof CartLine | 'ticketLineId'>
  readonly product: PricingProduct
}

/** A price at which a product may be sold beside its catalog price. */
interface AgreedPrice {
  readonly productId: string
  readonly unitPriceCents: number
}

/** What a ticket was opened with: any cashier may sell it so. */
interface Agreed {
  readonly prices: readonly AgreedPrice[]
  readonly saleDiscountCents: number
}
/**
 * The default for a cart without a ticket: no price beside the catalog's and no discount are
 * allowed for.
 */
const NOTHING_AGREED: Agreed = { prices: [], saleDiscountCents: 0 }

/** Prices a cart from the catalog. Of what the screen sent, only what the actor may decide is kept. */
export function resolveSalePricing(
  db: Reader,
  actor: AuthenticatedUser,
  cart: Cart,
  agreed: Agreed | 'as the platform says' = NOTHING_AGREED,
): CartTotals {
  // An order from a platform skips the checks of discount, VAT and price, but its products and
  // modifiers must still be available and its size is still limited.
  const isAgreed = agreed === 'as the platform says'
  const mayDiscount = isAgreed || actor.permissions.includes('sales.discount')
  // Needs no product, so it comes before the first read and wins over an unavailable product.
  if (!mayDiscount && hasDiscount(cart, agreed.saleDiscountCents))
    throw new AuthDomainError('AUTH_FORBIDDEN', saleMessages.discountForbidden)
  const loaded = loadProducts(db, cart.lines)
  if (!mayDiscount && loaded.some(changesVat))
    throw new AuthDomainError('AUTH_FORBIDDEN', saleMessages.vatChangeForbidden)
  // Permission to manage sales allows any price; permission to give discounts does not.
  if (!isAgreed && !actor.permissions.includes('sales.manage'))
    for (const line of loaded) assertKnownPrice(line, agreed.prices)

  // The modifiers are resolved while the arguments are built, so an unavailable one is reported
  // after a wrong price.
  const totals = calculateCartTotals(
    cart.lines,
    loaded.map(({ product }) => product),
    cart.saleDiscount,
    resolveModifierSnapshots(db, cart.lines),
    { pricesIncludeTax: true },
  )
  // Compares the subtotal, so a discount can't bring a cart that is too large under the limit.
  if (totals.subtotalCents > MAX_SALE_CENTS) throw refusal(failureMessages.amountTooLarge)
  return totals
}

/**
 * A sale discount up to the agreed one passes: with 500 cents agreed, 5.00 is fine and 5.01 is
 * not. Discounts on single lines have no such allowance.
 */
const hasDiscount = ({ lines, saleDiscount }: Cart, agreedCents: number): boolean =>
  toCents(saleDiscount) > agreedCents || lines.some(line => line.discount > 0)

/**
 * A line that names no category keeps that of its product and changes nothing.
 */
const changesVat = ({ line, product }: LoadedLine): boolean =>
  line.taxCategory !== undefined && line.taxCategory !== product.taxCategory

function assertKnownPrice({ line, product }: LoadedLine, agreed: readonly AgreedPrice[]): void {
  // Compared as whole cents, so 11.5 equals 1150 exactly. An agreed price counts for every line of
  // its product, not just for the line it came from.
  const cents = toCents(line.unitPrice)
  if (cents === product.sellingPriceCents) return
  if (!agreed.some(({ productId, unitPriceCents }) => productId === product.id && unitPriceCents === cents))
    throw refusal(saleMessages.priceMismatch, { detail: productLabel(product) })
}

/**
 * Reads inactive products too, because loadProducts has to tell those sold online only from those
 * withdrawn. The VAT rate is missing here, as it belongs to the settings.
 */
const selectProduct = prepared((db, productId: Slot<string>) => {
  const { id, sku, name, nameAr, description } = products
  const { sellingPriceCents, taxCategory, taxExemptionCode, isActive, itemKind } = products
  const names = { id, sku, name, nameAr, description }
  return db
    .select({ ...names, sellingPriceCents, taxCategory, taxExemptionCode, isActive, itemKind })
    .from(products)
    .where(eq(id, productId))
})

const isOnlineOnly = ({ sku }: Pick<PricingProduct, 'sku'>): boolean => ONLINE_ONLY_SKUS.includes(sku)

function loadProducts(db: Reader, lines: readonly CartLineInput[]): LoadedLine[] {
  const found = lines.map(line => {
    const product = selectProduct.get(db, line.productId)
    if (!product || !(product.isActive || isOnlineOnly(product)))
      throw notFound(saleMessages.productsUnavailable)
    return { line, product }
  })
  // Runs after the whole cart is loaded, so an unavailable product is reported first even when the
  // supply item stands before it.
  if (found.some(({ product }) => product.itemKind === 'supply')) throw refusal(saleMessages.supplyItemSold)
  const taxRateBps = uniformVatBps(db)
  // nobody chooses the VAT of fees and unknown dishes
  const withoutVat = found.some(({ product }) => isOnlineOnly(product)) && reasonForNoVat(db)
  return found.map(({ line, product }) => {
    // Either the fields that replace the product's own VAT or a falsy value, which adds nothing
    // when spread. The reason is read from the database only if the cart holds an online-only
    // product.
    const vat = isOnlineOnly(product) && withoutVat
    return { line, product: { ...product, ...vat, nameAr: arabicNameOf(product), taxRateBps } }
  })
}

/**
 * Reads each option once, however many lines use it. The snapshots carry no quantity; that stays
 * with the line.
 */
function resolveModifierSnapshots(db: Reader, lines: readonly CartLineInput[]): ModifierSnapshot[] {
  const optionIds = new Set(lines.flatMap(line => line.modifiers.map(modifier => modifier.optionId)))
  return [...optionIds].map(optionId => {
    const option = findRow(db, modifierOptions, optionId)
    if (!option?.isActive) throw notFound(saleMessages.modifiersUnavailable)
    return { optionId, name: option.name, nameAr: option.nameAr, priceCents: option.priceCents }
  })
}
