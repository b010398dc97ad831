// The long run: KILLS=300 npx vitest run killed-posting --testTimeout=0
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { type Db, openDatabase } from '#main/runtime/index.ts'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { createSupplier } from '#main/testing/test-purchase.ts'
import { startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/**
 * The environment gives a string, hence Number. Three rounds unless KILLS says otherwise.
 */
const KILLS = Number(process.env.KILLS ?? 3)
const CHILD = join(import.meta.dirname, 'killed-posting.child.ts')

// The shop is set up once and copied to a file. In each round a child process works on that file
// until it is killed; then the test opens the same file, lets a full pass finish the work and
// compares documents with entries.
test('after any kill, every document gets exactly one entry', async () => {
  const shop = await openTestShop()
  const tea = await createProduct(shop, { purchasePrice: 5, sellingPrice: 11.5, initialStock: 100_000 })
  const supplierId = await createSupplier(shop)
  await startShift(shop)
  await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const file = join(temporaryFolder(), 'shop.db')
  await shop.db.copyTo(file)

  let posted = 0
  for (let kill = 0; kill < KILLS; kill++) {
    await runAndKill(CHILD, 60, file, tea, supplierId)
    const db = openDatabase(file)
    const { accounting } = await openTestShop({ db })
    // The kill may have left documents waiting, so they are posted before anything is counted.
    // None may fail.
    expect((await accounting.passes.postPending({ full: true })).failed).toBe(0)
    const { documents, entries, waiting, unbalanced } = countsOf(db)
    // Entries are compared with documents counted from their own tables, so a document that lost
    // both its entry and its place in the queue would show.
    expect({ entries, waiting, unbalanced }).toEqual({ entries: documents, waiting: 0, unbalanced: 0 })
    // If a round added no document, the child was killed before it did anything, and the checks
    // above would have proved nothing new.
    expect(documents).toBeGreaterThan(posted)
    posted = documents
    // The next child opens the same file, so this connection is closed first.
    db.close()
  }
})

/** The documents and loose stock movements since the opening entry, and what the journal has of them. */
const countsOf = (db: Db) =>
  db.get<{ documents: number; entries: number; waiting: number; unbalanced: number }>(sql`SELECT
    (SELECT count(*) FROM "Sale") + (SELECT count(*) FROM "Purchase")
      + (SELECT count(*) FROM "InventoryMovement" WHERE "type" = 'issue') AS "documents",
    (SELECT count(*) FROM "JournalEntry" WHERE "sourceType" <> 'opening') AS "entries",
    (SELECT count(*) FROM "PendingPosting") AS "waiting",
    (SELECT total("debitCents") - total("creditCents") FROM "JournalLine") AS "unbalanced"`)
