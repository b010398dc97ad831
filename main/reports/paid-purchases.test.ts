/*
 * Plays forty random steps of buying, paying and returning, and after each one compares the shop's
 * figures with a small model. The model is bought, with what is open on each purchase, and
 * onAccountCents, the money paid without naming one; dues derives from both what is still owed.
 * Each request has to be mirrored in the model within its step, or the later comparisons fail.
 */
import { expect, test } from 'vitest'
import { toCents } from '#common/decimal.ts'
import { sumOf } from '#common/sum-of.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

interface Bought {
  readonly id: string
  /** Its total, less its own payments and returns. */
  openCents: number
  /**
   * Units not yet returned, the most that the next return may take.
   */
  kept: number
}

test.each([1, 2, 3])('whatever was bought, paid and returned, every sum agrees (history %i)', async seed => {
  const random = randomNumbers(seed * 7919)
  using clock = testClock()
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop)
  const supplierId = await createSupplier(shop)
  const bought: Bought[] = []
  let onAccountCents = 0
  /** Money on account and what is left of credits settles the oldest first. */
  function dues(): number[] {
    // A negative openCents is credit. With 300, 500 and −400 open, the credit of 400 settles the
    // first and 100 of the second, leaving 0, 400 and 0.
    let creditCents = onAccountCents + sumOf(bought, ({ openCents }) => Math.max(0, -openCents))
    return bought.map(({ openCents }) => {
      const settledCents = Math.min(Math.max(openCents, 0), creditCents)
      creditCents -= settledCents
      return Math.max(openCents, 0) - settledCents
    })
  }
  const pay = async (cents: number, purchaseId?: string) => {
    const payment = { supplierId, purchaseId, method: 'transfer', amount: cents / 100 } as const
    await request('purchases:record-payment', payment)
  }

  for (let step = 0; step < 40; step++) {
    // Sets the steps apart in time, so that a period can begin at a chosen purchase.
    await clock.advance(1000)
    const open = dues()
    const purchase = bought.length ? pick(random, bought) : undefined
    const dueCents = purchase ? (open[bought.indexOf(purchase)] ?? 0) : 0
    const action = random(4)
    // The first step has to buy. Later, an action that does not fit, such as a payment with
    // nothing due, falls through to the return, and with nothing left to return just the checks
    // run.
    if (!purchase || action === 0) {
      const quantity = 1 + random(7)
      const line = { productId: tea, quantity, unitPrice: (1 + random(3000)) / 100 }
      const { id, total } = await buy(shop, supplierId, [line])
      bought.push({ id, openCents: toCents(total), kept: quantity })
    } else if (action === 1 && dueCents > 0) {
      const cents = random(2) ? dueCents : 1 + random(dueCents)
      await pay(cents, purchase.id)
      purchase.openCents -= cents
    } else if (action === 2 && sumOf(open, cents => cents) > 0) {
      const cents = 1 + random(sumOf(open, cents => cents))
      await pay(cents)
      onAccountCents += cents
    } else if (purchase.kept > 0) {
      const quantity = 1 + random(purchase.kept)
      const { total } = await returnToSupplier(shop, purchase, { [tea]: quantity })
      purchase.kept -= quantity
      purchase.openCents -= toCents(total)
    }

    // Forty steps make at most forty purchases, so one page holds them all.
    const { items } = await request('purchases:list', { kind: 'purchase', pageSize: 100 })
    // The list is newest first, while bought is oldest first.
    const shown = items.toReversed()
    expect(shown.map(({ balanceDue }) => Math.max(0, toCents(balanceDue)))).toEqual(dues())
    const { balance } = await request('suppliers:get', supplierId)
    // Credits count in full here, whereas dues stops at 0.
    expect(toCents(balance)).toBe(sumOf(bought, ({ openCents }) => openCents) - onAccountCents)
    // Starts the period at a random purchase; its report must match that purchase and all after
    // it.
    const later = shown.slice(random(shown.length))
    const period = { from: later[0]?.completedAt ?? '', to: '2099-01-01T00:00:00.000Z' }
    const { totalPaid } = await request('reports:purchases', period)
    expect(toCents(totalPaid)).toBe(sumOf(later, ({ amountPaid }) => toCents(amountPaid)))
  }
})
