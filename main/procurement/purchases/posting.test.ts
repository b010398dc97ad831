/*
 * Checks how purchases and returns meet the ledger, with a scripted ledger in place of the real
 * one. The first test looks at the moment of posting inside the document's transaction. The second
 * looks at reading an entry number back later.
 */
import { expect, test } from 'vitest'
import { buy, returnToSupplier } from '#main/testing/test-purchase.ts'
import type { LedgerEntry } from '../ledger.ts'
import { pdfOf } from '../test-files.ts'
import { scriptedLedger } from '../test-ledger.ts'
import { requirePurchase } from './purchase-record.ts'
import { openBuyingShop, writtenByBuying } from './test-buying.ts'

test('a document is posted once, when all of it is written, and a failed posting fails it whole', async () => {
  const seen: unknown[] = []
  let areBooksBroken = false
  const ledger = scriptedLedger({
    postProcurementTx(tx, id) {
      if (areBooksBroken) throw new Error('No payables account')
      // Counting through the transaction shows what is already written when the ledger is called.
      // Anything written after the posting would make these counts differ from those taken once
      // the request is done.
      seen.push([requirePurchase(tx, id).kind, writtenByBuying(tx)])
    },
  })
  const shop = await openBuyingShop({ ledger })
  const purchaseWith = (requestKey: string) =>
    buy(shop, shop.supplierId, [{ productId: shop.tea, quantity: 2 }], {
      requestKey,
      payments: [{ method: 'cash', amount: 5 }],
      attachments: [pdfOf()],
    })
  const key = crypto.randomUUID()
  const purchase = await purchaseWith(key)
  const afterPurchase = writtenByBuying(shop.db)
  // The same request key again must not reach the ledger: the list at the end holds one purchase
  // and one return.
  await purchaseWith(key)

  areBooksBroken = true
  const failure = { code: 'DATABASE_UNAVAILABLE' }
  await expect(purchaseWith(crypto.randomUUID())).rejects.toMatchObject(failure)
  await expect(returnToSupplier(shop, purchase, { [shop.tea]: 1 })).rejects.toMatchObject(failure)
  // Neither failed document leaves a payment, a file or a stock movement behind, as the counts are
  // those from before.
  expect(writtenByBuying(shop.db)).toEqual(afterPurchase)

  areBooksBroken = false
  await returnToSupplier(shop, purchase, { [shop.tea]: 1 })
  expect(seen).toEqual([
    ['purchase', afterPurchase],
    ['return', writtenByBuying(shop.db)],
  ])
})

test("a document's entry number is read after what was waiting has been posted", async () => {
  const waiting: LedgerEntry[] = []
  const posted: LedgerEntry[] = []
  const ledger = scriptedLedger({
    // The entries are posted a microtask later, so a lookup that didn't wait for this promise
    // would still find none. The splice empties the queue, so the second lookup doesn't post them
    // again.
    postPending: () => Promise.resolve().then(() => posted.push(...waiting.splice(0))),
    entriesOf: (_, type, ids) =>
      posted.filter(entry => entry.sourceType === type && ids.includes(entry.sourceId)),
  })
  const shop = await openBuyingShop({ ledger })
  const purchase = await buy(shop, shop.supplierId, [{ productId: shop.tea }])
  const returned = await returnToSupplier(shop, purchase, { [shop.tea]: 1 })
  const entryOf = async (id: string) => (await shop.request('purchases:get', id)).accountingEntryNumber
  expect(await entryOf(purchase.id)).toBeNull()

  const entry = { date: purchase.createdAt, lines: [] }
  waiting.push({ ...entry, number: 7, sourceType: 'purchase', sourceId: purchase.id })
  waiting.push({ ...entry, number: 8, sourceType: 'purchase_return', sourceId: returned.id })
  // A return is looked up under its own source type, purchase_return, and so gets 8.
  expect([await entryOf(purchase.id), await entryOf(returned.id)]).toEqual([7, 8])
})
