/*
 * Runs random purchases, returns and payments against a test shop and keeps a second set of books
 * beside it. Each successful request moves the supplier's `owedCents`, and after each step the
 * statements of all suppliers must show the same debt. Purchases also go into a shared list, from
 * which later returns and payments pick. The cost and tax of purchases and returns are checked
 * against their totals on the way.
 */
import { expect } from 'vitest'
import { toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import { pick, type Random } from '#main/testing/random-numbers.ts'
import { buy, createSupplier, REGISTERED_PROFILE, returnToSupplier } from '#main/testing/test-purchase.ts'
import type { openTestShop } from '#main/testing/test-shop.ts'
import { standingOf } from './test-stock.ts'
import { MAX_UNITS, randomExpiry, type Step } from './test-stock-steps.ts'

/** Buying, paying and returning, with an account of its own of what each supplier is owed. */
export async function buyingSteps(
  shop: Awaited<ReturnType<typeof openTestShop>>,
  products: readonly string[],
  random: Random,
) {
  const { db, request } = shop
  // The entries of `purchases` point to these same objects, so a change of `owedCents` in a step
  // is what the check reads afterwards.
  const suppliers = await Promise.all(
    ([REGISTERED_PROFILE, { vatStatus: 'unknown' }, { vatStatus: 'unregistered' }] as const).map(
      async profile => ({ id: await createSupplier(shop, { profile }), ...profile, owedCents: 0 }),
    ),
  )
  const purchases: { purchase: SafePurchaseSummary; supplier: (typeof suppliers)[number] }[] = []
  // Takes cents and gives riyals: 600 leads to at most 6.00.
  const riyalsUpTo = (cents: number) => random(cents + 1) / 100
  const sometimes = (cents: number) => (random(2) ? riyalsUpTo(cents) : 0)
  const method = () => pick(random, ['cash', 'card', 'transfer'] as const)
  const stockValueCents = () => sumOf(products, id => standingOf(db, id).valueCents)

  /** With VAT and additional costs, a unit still costs less than MAX_COST_CENTS. */
  async function buyGoods(productId: string) {
    const supplier = pick(random, suppliers)
    // Shares in hundredths of a percent, so 3333 is 33.33%; VAT is reclaimed only from registered
    // suppliers.
    const recovery = () => (supplier.vatStatus === 'registered' ? pick(random, [0, 3333, 5000, 10_000]) : 0)
    const bought = [productId, ...Array.from({ length: random(3) }, () => pick(random, products))]
    const lines = bought.map(id => ({
      productId: id,
      quantity: 1 + random(MAX_UNITS),
      unitPrice: riyalsUpTo(600),
      discount: sometimes(50),
      vatRecoveryBps: recovery(),
      expiresAt: randomExpiry(random),
    }))
    const payments = Array.from({ length: random(3) }, () => ({ method: method(), amount: riyalsUpTo(900) }))
    // Both readings must precede the purchase, which changes balance and value.
    const isOversold = bought.some(id => standingOf(db, id).balance < 0)
    const valueBefore = stockValueCents()
    const purchase = await buy(shop, supplier.id, lines, {
      supplierInvoiceNumber: String(purchases.length),
      purchaseDiscount: sometimes(100),
      additionalCost: sometimes(250),
      additionalTax: supplier.vatStatus === 'unregistered' ? 0 : sometimes(40),
      additionalVatRecoveryBps: recovery(),
      payments,
    })
    purchases.push({ purchase, supplier })
    // Payments made with the purchase lower the debt at once: a total of 12.00 with 5.00 paid adds
    // 700 cents. This follows the request, so a refused purchase leaves the account alone.
    supplier.owedCents += toCents(purchase.total) - sumOf(payments, ({ amount }) => toCents(amount))

    const { costCents, recoverableCents } = splitOf(purchase)
    expect(costCents + recoverableCents).toBe(toCents(purchase.total))
    // units that cover negative stock are sold already: what they cost is no longer in the stock's value
    if (!isOversold) expect(stockValueCents() - valueBefore).toBe(costCents)
  }

  /** From one of the last purchases: all that is left of a product, or a few units, which may be too many. */
  async function giveBack() {
    if (purchases.length === 0) return
    const { purchase, supplier } = pick(random, purchases.slice(-3))
    const { lines } = await request('purchases:get', purchase.id)
    const { productId, returnableQuantity } = pick(random, lines)
    // Where nothing is left to return, the zero falls through to one to three units, so the
    // request asks for too much.
    const quantity = (random(2) && returnableQuantity) || 1 + random(3)
    const returned = await returnToSupplier(shop, purchase, { [productId]: quantity })
    supplier.owedCents -= toCents(returned.total)
    const { costCents, recoverableCents } = splitOf(returned)
    expect(costCents + recoverableCents).toBe(toCents(returned.total))
  }

  async function pay() {
    if (purchases.length === 0) return
    const { purchase, supplier } = pick(random, purchases.slice(-3))
    const amount = riyalsUpTo(6000)
    // The payment lowers the supplier's debt whether or not it names a purchase, and may exceed
    // it, which makes `owedCents` negative.
    await request(random(2) ? 'suppliers:record-payment' : 'purchases:record-payment', {
      supplierId: supplier.id,
      purchaseId: random(2) ? purchase.id : null,
      method: method(),
      amount,
    })
    supplier.owedCents -= toCents(amount)
  }

  async function expectAccountsToAgree(): Promise<void> {
    for (const { id, owedCents } of suppliers) {
      const { supplier, entries, closingBalance, totalDebits, totalCredits } = await request(
        'suppliers:statement',
        id,
      )
      // A supplier without entries has no last balance, which counts as zero.
      const balances = [supplier.balance, closingBalance, entries.at(-1)?.balance ?? 0].map(toCents)
      expect([...balances, toCents(totalDebits) - toCents(totalCredits)]).toEqual(Array(4).fill(owedCents))
    }
  }
  // `finally` also compares the accounts when a step is refused: nothing may have been booked
  // then.
  const checked = (step: (productId: string) => Promise<void>) => (productId: string) =>
    step(productId).finally(expectAccountsToAgree)

  return [
    ['buy', checked(buyGoods)],
    ['give back to the supplier', checked(giveBack)],
    ['pay the supplier', checked(pay)],
  ] satisfies Step[]
}

/**
 * Splits a total into what went into stock and the tax to be reclaimed. The tax on additional
 * costs belongs to no line, so it is added once; missing amounts count as zero.
 */
const splitOf = ({ lines, additionalRecoverableTax = 0 }: SafePurchaseSummary) => ({
  costCents: sumOf(lines, line => toCents(line.inventoryCost ?? 0)),
  recoverableCents:
    toCents(additionalRecoverableTax) + sumOf(lines, line => toCents(line.recoverableTax ?? 0)),
})
