/*
 * Plays one day of trade as requests of the owner, the manager and a cashier. Time passes only
 * where the shared clock is moved, and the products' counters fall with each sale until the next
 * morning's delivery reads them. The random numbers are drawn from one sequence, so adding,
 * dropping or moving a draw changes all that follows in the history.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { pick, type Random } from '#main/testing/random-numbers.ts'
import type { Request, Staff } from './people.ts'
import { pickProduct, restock, type ShelfProduct } from './shelves.ts'

const HOUR_MS = 3_600_000
const SHIFT_HOURS = 7
const FLOAT = 500

interface Shop {
  readonly staff: Staff
  readonly shelves: readonly ShelfProduct[]
  readonly customers: readonly string[]
  readonly random: Random
  /** At midnight when the day begins. */
  readonly clock: { time: number }
}

/** Deliveries at eight, a cashier's shift and the manager's, then the customers' payments and the drawer. */
export async function tradeOneDay(shop: Shop, sales: number): Promise<void> {
  const { owner, manager, cashiers } = shop.staff
  // Relies on the clock standing at midnight. Shifts then run from 8:00 to 15:00 and from there to
  // about 22:00, and each correction adds a minute.
  shop.clock.time += 8 * HOUR_MS
  await restock(owner, shop.shelves, shop.random)
  const { id: sessionId } = await owner('cash:open', { openingBalance: FLOAT })
  const morning = await workShift(shop, pick(shop.random, cashiers), Math.floor(sales / 2))
  // The manager takes what the morning left, so an odd count loses nothing: 5 sales split into 2
  // and 3. The corrections concern the morning's sales but fall into the manager's shift, before
  // it ends.
  await workShift(shop, manager, sales - morning.length, () => correctSome(shop, morning))
  await collectDebts(shop)
  const expense = 20 + shop.random(80)
  await owner('cash:transact', { sessionId, kind: 'expense', amount: expense, notes: 'Cleaning' })
  // An opening of 500 and an expense of 35 close at 465.
  await owner('cash:close', { sessionId, actualBalance: FLOAT - expense })
}

async function workShift(shop: Shop, cashier: Request, count: number, beforeEnd?: () => Promise<void>) {
  const { id: shiftId } = await cashier('shifts:start', { openingCash: FLOAT })
  const sales: SafeSaleSummary[] = []
  while (sales.length < count) {
    // Spreads the sales evenly: 100 of them come 252,000 ms apart, a little over four minutes.
    // With a count of 0 the loop is skipped, and nothing is divided by zero.
    shop.clock.time += Math.floor((SHIFT_HOURS * HOUR_MS) / count)
    // The manager is recognized by the request function itself, so staff.manager must be passed on
    // as it is, not wrapped.
    sales.push((await cashier('sales:complete', nextSale(shop, cashier === shop.staff.manager))).sale)
  }
  await beforeEnd?.()
  // Asked only after the corrections, so that the count of the drawer starts from the shift's
  // final state.
  const { cashSales } = await cashier('shifts:get', shiftId)
  // About one shift in four is miscounted, by up to five either way. The sum is made in cents to
  // stay exact.
  const miscountedCents = shop.random(4) === 0 ? shop.random(1000) - 500 : 0
  await cashier('shifts:end', {
    shiftId,
    actualCash: fromCents(toCents(FLOAT + cashSales) + miscountedCents),
  })
  return sales
}

/** One to seven lines, four on average. Half are paid by card; a sixth name a customer, and some of those owe. */
function nextSale({ shelves, customers, random }: Shop, mayDiscount: boolean) {
  let totalCents = 0
  const lines = Array.from({ length: 1 + random(7) }, () => {
    const product = pickProduct(shelves, random)
    // Three lines in four have a single unit, the rest two to five.
    const quantity = random(4) === 0 ? 2 + random(4) : 1
    const discountCents = mayDiscount && random(20) === 0 ? 50 : 0
    // Counted while the basket is drawn, before the sale is sent. The next restock picks products
    // by onHand and sizes their deliveries by unitsSold.
    product.onHand -= quantity
    product.unitsSold += quantity
    totalCents += product.priceCents * quantity - discountCents
    return {
      productId: product.id,
      quantity,
      unitPrice: fromCents(product.priceCents),
      discount: fromCents(discountCents),
      manualAddition: random(100) === 0 ? 'تغليف هدية' : undefined,
    }
  })
  // A twentieth, rounded down to the cent. A total of 2530 loses 126 and becomes 2404, for which a
  // cash customer hands over 3000 below, the next full ten; other methods pay exactly.
  const saleDiscountCents = mayDiscount && random(10) === 0 ? Math.floor(totalCents / 20) : 0
  totalCents -= saleDiscountCents
  const customerId = random(6) === 0 ? pick(random, customers) : null
  // Only a named customer can owe, so about one sale in 24 goes on account.
  const isOnAccount = customerId !== null && random(4) === 0
  const method = isOnAccount ? 'credit' : pick(random, ['cash', 'card'])
  const tenderedCents = method === 'cash' ? Math.ceil(totalCents / 1000) * 1000 : totalCents
  return {
    saleType: isOnAccount ? 'credit' : 'cash',
    customerId,
    lines,
    saleDiscount: fromCents(saleDiscountCents),
    payments: [{ method, amount: fromCents(tenderedCents) }],
  }
}

/** A return for about one of 40 of these sales, and a debit note for one of 400. */
async function correctSome({ staff, random, clock }: Shop, sales: readonly SafeSaleSummary[]): Promise<void> {
  for (const { id: originalSaleId, lines, payments } of sales) {
    // One draw decides both cases: 0 makes a debit note, 1 to 10 a return, and the rest leave the
    // sale alone.
    const chance = random(400)
    if (chance > 10) continue
    clock.time += 60_000
    const { productId } = pick(random, lines)
    // The money goes back the way it came, so a return of a credit sale lowers the debt instead of
    // emptying the drawer.
    const { method } = pick(random, payments)
    if (chance === 0)
      await staff.manager('sales:create-debit-note', {
        originalSaleId,
        lines: [{ productId, amount: 5 }],
        reason: 'فرق سعر',
        paymentMethod: method,
      })
    else
      await staff.manager('sales:create-return', {
        originalSaleId,
        lines: [{ productId, quantity: 1 }],
        reason: 'المنتج غير مناسب',
        refundMethod: method,
      })
  }
}

/** Each customer comes to pay about once a month. */
async function collectDebts({ staff, customers, random }: Shop): Promise<void> {
  // The filter draws for all customers before the first request is sent.
  for (const customerId of customers.filter(() => random(30) === 0)) {
    const { balance } = await staff.owner('customers:get', customerId)
    // Drawn even for those who owe nothing, so that balances don't shift the later random numbers.
    // Whoever owes pays the whole balance.
    const method = pick(random, ['cash', 'card', 'transfer'])
    if (balance > 0) await staff.owner('customers:record-payment', { customerId, method, amount: balance })
  }
}
