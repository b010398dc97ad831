/*
 * Plays short trades against a real test shop and checks what the stock is worth afterwards and
 * how much was booked as lost. Each table row brings its expected value and loss and a function
 * that trades; the test opens a fresh shop, runs it and compares `figures`. Since `figures` also
 * demands that the books agree with the stock, a row fails when either side drifts.
 */
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { returnGoods, sell, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { standingOf } from './test-stock.ts'

/** A shop with books, and tea whose card says 100.00. Nothing is taxed. */
async function openTeaShop(card: Parameters<typeof createProduct>[1] = { purchasePrice: 100 }) {
  const shop = await openTestShop()
  const { request } = shop
  const tea = await createProduct(shop, { ...card, sellingPrice: 200, taxCategory: 'Z' })
  const supplierId = await createSupplier(shop, { profile: { vatStatus: 'unregistered' } })
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  /** What the tea is worth, and what the stock has lost beside the goods sold; the books must agree with the shop. */
  async function figures() {
    const { checks } = await request('accounting:integrity')
    // Exactly six checks must come back, each of them ok; a seventh would fail here too.
    expect(checks).toEqual(Array(6).fill(expect.objectContaining({ ok: true })))
    const { rows } = await request('accounting:income-statement', {})
    const lost = rows.find(({ systemKey }) => systemKey === 'inventory_adjustment')
    // Without an adjustment there is no such row, which counts as 0. A negative loss is a gain.
    return [standingOf(shop.db, tea).valueCents, lost?.amountCents ?? 0].map(fromCents)
  }
  return {
    figures,
    buyTea: (quantity: number, unitPrice: number, additionalCost = 0) =>
      buy(shop, supplierId, [{ productId: tea, quantity, unitPrice }], { additionalCost }),
    // 100 pieces become lines of 1 and 99, so one return has to draw on both.
    buyTeaOnTwoLines: (quantity: number, unitPrice: number) =>
      buy(
        shop,
        supplierId,
        [1, quantity - 1].map(units => ({ productId: tea, quantity: units, unitPrice })),
      ),
    sendBack: (purchase: { id: string }, quantity: number) =>
      returnToSupplier(shop, purchase, { [tea]: quantity }),
    sellTea: (quantity: number) => sell(shop, [{ productId: tea, quantity }]),
    takeBack: (sale: { id: string }, quantity = 1) => returnGoods(shop, sale, { [tea]: quantity }),
    chargeMore: (sale: { id: string }) => writeDebitNote(shop, sale, { [tea]: 5 }),
    count: (quantity: number) => request('inventory:adjust', { productId: tea, quantity }),
    async enterPrice(purchasePrice: number) {
      const { sku, name, unit, sellingPrice, taxCategory } = await request('products:get', tea)
      // The other fields are read and sent back as they were, so that only the purchase price
      // changes.
      const kept = { sku, name, unitId: unit.id, sellingPrice, taxCategory }
      await request('products:update', { ...kept, productId: tea, purchasePrice })
    },
    /** As if the shop had done all this before its stock was valued. */
    async forgetValues() {
      // The books are checked while the movements still have their values; afterwards the costs of
      // earlier purchases and sales can't be looked up there.
      await figures()
      shop.db.transaction(tx => void tx.run(sql`UPDATE "InventoryMovement" SET "valueCents" = NULL`))
    },
  }
}
type Trade = (shop: Awaited<ReturnType<typeof openTeaShop>>) => Promise<unknown>

// The return takes goods off at their own purchase cost where the remaining stock allows it, and
// otherwise at the average.
test.each<[string, value: number, lost: number, Trade]>([
  [
    'a price ten times too high',
    429,
    0,
    async ({ buyTea, sendBack }) => {
      // 39.00 stays from the first purchase, 3900.00 comes and goes, and 390.00 is added: 429.00.
      await buyTea(10, 3.9)
      await sendBack(await buyTea(100, 39), 100)
      await buyTea(100, 3.9)
    },
  ],
  [
    'one that goes back in parts, with other trade between them',
    1039,
    0,
    async ({ buyTea, sendBack }) => {
      await buyTea(10, 3.9)
      const mistake = await buyTea(100, 39)
      // The 40 take 1560.00 with them and the 60 take 2340.00, together the 3900.00 paid. The
      // 1000.00 bought in between must not change that, so 39.00 + 1000.00 remain.
      await sendBack(mistake, 40)
      await buyTea(10, 100)
      await sendBack(mistake, 60)
    },
  ],
  [
    'a price ten times too low, of which the last piece goes back alone',
    390,
    0,
    async ({ buyTea, sendBack }) => {
      await buyTea(10, 39)
      const mistake = await buyTea(100, 3.9)
      // 386.10 goes first and 3.90 with the last piece, which leaves the 390.00 of the first
      // purchase.
      await sendBack(mistake, 99)
      await sendBack(mistake, 1)
    },
  ],
  [
    'two lines of one product',
    39,
    0,
    async ({ buyTea, buyTeaOnTwoLines, sendBack }) => {
      await buyTea(10, 3.9)
      await sendBack(await buyTeaOnTwoLines(100, 39), 100)
    },
  ],
  [
    'freight, which stays owed',
    39,
    50,
    async ({ buyTea, sendBack }) => {
      await buyTea(10, 3.9)
      // The goods came in at 3950.00 with freight, and the supplier owes back 3900.00; the other
      // 50.00 is lost.
      await sendBack(await buyTea(100, 39, 50), 100)
    },
  ],
  [
    // 1 was sold at 35.81
    'a sale in between that leaves some value',
    3.19,
    0,
    async ({ buyTea, sellTea, sendBack }) => {
      // 110 pieces are worth 3939.00. After the sale 3903.19 is left, enough to take off the full
      // 3900.00.
      await buyTea(10, 3.9)
      const mistake = await buyTea(100, 39)
      await sellTea(1)
      await sendBack(mistake, 100)
    },
  ],
  [
    // 5 stay at 35.81
    'so many sales in between that only the average remains',
    179.05,
    -319.1,
    async ({ buyTea, sellTea, sendBack }) => {
      // After the sales 105 pieces are worth 3759.95, less than the 3900.00 they would have to
      // give up. The return takes 3580.90 at the average instead, and the 319.10 that the supplier
      // pays beyond it is a gain.
      await buyTea(10, 3.9)
      const mistake = await buyTea(100, 39)
      await sellTea(5)
      await sendBack(mistake, 100)
    },
  ],
  [
    // at its own cost, 99 teas sold at 5.50 would leave 455.50 on the last one
    'cheap goods that would leave a fortune on the last piece',
    5.5,
    450,
    async ({ buyTea, sellTea, sendBack }) => {
      // The average is 1100.00 / 200 = 5.50. The return takes 550.00 off the stock for goods that
      // bring back 100.00, hence the loss of 450.00.
      await buyTea(100, 10)
      const cheap = await buyTea(100, 1)
      await sellTea(99)
      await sendBack(cheap, 100)
    },
  ],
  [
    'a purchase from before stock was valued',
    358.09,
    -319.09,
    async ({ buyTea, sendBack, forgetValues }) => {
      // With no recorded cost to go by, the average decides: 10 of 110 pieces keep 358.09 of
      // 3939.00. The return takes 3580.91 against a credit of 3900.00.
      await buyTea(10, 3.9)
      const mistake = await buyTea(100, 39)
      await forgetValues()
      await sendBack(mistake, 100)
    },
  ],
])('sent back whole: %s', async (_, value, lost, trade) => {
  const shop = await openTeaShop()
  await trade(shop)
  expect(await shop.figures()).toEqual([value, lost])
})

// Goods that reappear, by a customer's return or by a count, need a cost again. These rows settle
// which one: that of the sale, of the shelf, of an earlier purchase or of the card.
test.each<[string, value: number, lost: number, Trade]>([
  [
    'the last piece, brought back by its customer',
    40,
    0,
    async ({ buyTea, sellTea, chargeMore, takeBack }) => {
      await buyTea(1, 40)
      const sale = await sellTea(1)
      await chargeMore(sale)
      await takeBack(sale)
    },
  ],
  [
    // 3.33, and then 3.34
    'two of three pieces that cost 10.00, each brought back to an empty shelf',
    3.34,
    0,
    async ({ buyTea, sellTea, takeBack }) => {
      // The three cost 9.99 + 0.01. The two returns make 6.67, two thirds of 10.00, so the odd
      // cent is neither lost nor doubled.
      await buyTea(3, 3.33, 0.01)
      const sale = await sellTea(3)
      await takeBack(sale)
      await sellTea(1)
      await takeBack(sale)
    },
  ],
  [
    'one that comes to a shelf with dearer ones',
    120,
    -20,
    async ({ buyTea, sellTea, takeBack }) => {
      // The sale gives back its 40.00, but the piece joins the shelf at the 60.00 of its
      // neighbour; the difference is a gain of 20.00.
      await buyTea(1, 40)
      const sale = await sellTea(1)
      await buyTea(1, 60)
      await takeBack(sale)
    },
  ],
  [
    'one that only makes up for a piece sold beyond the stock',
    0,
    -60,
    async ({ buyTea, sellTea, takeBack }) => {
      // The second sale is costed at the card's 100.00 and leaves the stock at -1. The returned
      // piece fills that gap at 100.00 while its own sale gives back 40.00.
      await buyTea(1, 40)
      const sale = await sellTea(1)
      await sellTea(1)
      await takeBack(sale)
    },
  ],
  [
    // sold at the card's 100.00, and made up for by the first of two that cost 40.00
    'one that was sold before its purchase was entered',
    40,
    0,
    async ({ buyTea, sellTea, takeBack }) => {
      // The purchase books a gain of 60.00 on the piece sold at 100.00, and its return takes that
      // gain back, so nothing is lost in the end.
      const sale = await sellTea(1)
      await buyTea(2, 40)
      await sellTea(1)
      await takeBack(sale)
    },
  ],
  [
    'one that was sold before stock was valued',
    100,
    -100,
    async ({ buyTea, sellTea, takeBack, forgetValues }) => {
      // The sale has no cost left to give back, so the card's 100.00 is used and all of it shows
      // as a gain.
      await buyTea(1, 40)
      const sale = await sellTea(1)
      await forgetValues()
      await takeBack(sale)
    },
  ],
  [
    // 3 for 10.00
    'two that are found after all were sold',
    6.67,
    -6.67,
    async ({ buyTea, sellTea, count }) => {
      await buyTea(3, 3.33, 0.01)
      await sellTea(3)
      await count(2)
    },
  ],
  [
    // it had been sold at the card's 100.00
    'one that is found after a purchase at 40.00 made up for a sale beyond the stock',
    40,
    -100,
    async ({ buyTea, sellTea, count }) => {
      // 60.00 is gained when the purchase makes up for the sale, and 40.00 when the piece is
      // found.
      await sellTea(1)
      await buyTea(1, 40)
      await count(1)
    },
  ],
  ['one that is found and was never bought', 100, -100, ({ count }) => count(1)],
  [
    'two that are found after a purchase at a mistyped price went back in parts',
    4,
    -4,
    async ({ buyTea, sellTea, sendBack, count }) => {
      // The mistyped purchase went back whole, in two parts, so the found pieces cost 2.00 each
      // and not 1450.00.
      await buyTea(10, 2)
      await sellTea(10)
      const mistake = await buyTea(3, 1450)
      await sendBack(mistake, 1)
      await sendBack(mistake, 2)
      await count(2)
    },
  ],
  [
    'two that are found after the price of the first was corrected',
    12,
    -112,
    async ({ sellTea, count, enterPrice }) => {
      // The first find was booked at 100.00. The corrected price holds for the next two only:
      // 100.00 + 12.00.
      await count(1)
      await sellTea(1)
      await enterPrice(6)
      await count(2)
    },
  ],
  [
    'two that are found after the price of one sold beyond the stock was corrected',
    12,
    -112,
    async ({ sellTea, count, enterPrice }) => {
      // From -1 to 2 three pieces are found: one offsets the 100.00 of the sale, the other two are
      // worth 6.00 each.
      await sellTea(1)
      await enterPrice(6)
      await count(2)
    },
  ],
  [
    'one that is found after the only purchase went back, and its price was corrected',
    6,
    -106,
    async ({ buyTea, sellTea, sendBack, count, enterPrice }) => {
      await count(1)
      await sellTea(1)
      await sendBack(await buyTea(3, 1450), 3)
      await enterPrice(6)
      await count(1)
    },
  ],
  [
    'two that are found after one came back to oversold ones, and was sold again',
    200,
    -400,
    async ({ buyTea, sellTea, takeBack, count }) => {
      await buyTea(1, 40)
      await sellTea(1)
      await takeBack(await sellTea(2))
      await sellTea(2)
      await count(0)
      await count(2)
    },
  ],
  [
    'one that is found after all but a sold piece went back',
    1450,
    -1450,
    async ({ buyTea, sellTea, sendBack, count }) => {
      // One piece of this purchase was kept and sold, so unlike a purchase that went back whole it
      // still sets the cost.
      const purchase = await buyTea(3, 1450)
      await sellTea(1)
      await sendBack(purchase, 2)
      await count(1)
    },
  ],
])('back on the shelf: %s', async (_, value, lost, trade) => {
  const shop = await openTeaShop()
  await trade(shop)
  expect(await shop.figures()).toEqual([value, lost])
})

test.each([
  ['what its card says', 100, -100],
  ['its last known cost, where the card has only the selling price', undefined, -40],
])('a piece that is sold beyond the stock costs %s', async (_, purchasePrice, value) => {
  const { buyTea, sellTea, sendBack, figures } = await openTeaShop({ purchasePrice })
  await buyTea(1, 40)
  await sellTea(1)
  // This dearer purchase goes back whole, so 1450.00 must not count as the last known cost; 40.00
  // does.
  await sendBack(await buyTea(3, 1450), 3)
  await sellTea(1)
  expect(await figures()).toEqual([value, 0])
})

test('opening stock found again is worth the purchase price that was corrected since', async () => {
  const { enterPrice, count, figures } = await openTeaShop({
    purchasePrice: 39,
    initialStock: 100,
    trackExpiry: true,
    expiryDate: '2999-01-01',
  })
  // The count to 0 loses the 3900.00 of the opening stock, and the count to 100 brings back 390.00
  // at the new price, a net loss of 3510.00.
  await enterPrice(3.9)
  await count(0)
  await count(100)
  expect(await figures()).toEqual([390, 3510])
})
