/*
 * Sells until the database file has no room left, then checks that the failed sale is undone as a
 * whole and that signing out still works where signing in no longer does.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { allRows } from '#main/testing/all-rows.ts'
import { keyring } from '#main/testing/test-keyring.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test('on a full disk a sale says so and leaves nothing behind, and whoever signs out is signed out', async () => {
  const shop = await openTestShop({
    staff: { owner: 'administrator', sara: 'cashier' },
    secureStorage: keyring,
  })
  const { db, request, userDataFolder } = shop
  await shop.signIn('owner')
  const tea = await createProduct(shop, { sellingPrice: 5 })
  await startShift(shop)

  // SQLite doesn't lower this limit below the present size, so 1 means the pages that the file has
  // now. Room left inside them may still take some sales, hence the endless loop below.
  db.execute('PRAGMA max_page_count = 1') // the file can't grow any more
  let before = allRows(db)
  const sellOn = async () => {
    for (;;) {
      // Taken anew before each sale, so it ends as the state just before the one that failed.
      before = allRows(db)
      await sell(shop, [{ productId: tea }])
    }
  }
  await expect(sellOn()).rejects.toThrow(failureMessages.diskFull.en)
  // InvoiceSequence alone may differ from that state.
  expect(allRows(db)).toEqual({ ...before, InvoiceSequence: expect.anything() })

  const saved = join(userDataFolder, 'auth-session.bin')
  expect(existsSync(saved)).toBe(true)
  // there may still be room in a page for the small record of a sign-out
  db.execute(`CREATE TEMP TRIGGER "large" BEFORE INSERT ON "AuditLog"
    BEGIN UPDATE "User" SET "displayName" = hex(zeroblob(100000)); END`)
  // The trigger needs 200,000 characters for each user before an audit record fits, so the record
  // fails, and the saved session has to go all the same.
  await request('auth:logout')
  expect(existsSync(saved)).toBe(false)
  expect(await request('auth:me')).toBeNull()
  await expect(shop.signIn('sara')).rejects.toMatchObject({
    code: 'DATABASE_UNAVAILABLE',
    message: failureMessages.diskFull.en,
  })
})
