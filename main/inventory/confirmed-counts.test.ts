/*
 * Tests a migration of open stocktakes on real files. A database is built with the older
 * migrations only, filled with the same lines in an open and a completed stocktake, and then
 * updated with the full set. The figures are read through the current code.
 */
import { cpSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { applyBundledMigrations, openDatabase } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { MIGRATIONS } from '#main/testing/test-database.ts'
import { findStocktake } from './stocktake-summaries.ts'

test('after an update, what was confirmed in an open stocktake no longer puts sold goods back', () => {
  // Two separate folders: one for the older migrations, one for the database.
  const [folder, file] = [temporaryFolder(), join(temporaryFolder(), 'shop.db')]
  // The names are compared as text, which gives their order because they begin with digits of
  // equal length.
  for (const name of readdirSync(MIGRATIONS).filter(name => name < '20261228213000'))
    cpSync(join(MIGRATIONS, name), join(folder, name), { recursive: true })
  applyBundledMigrations(file, folder)
  using old = new DatabaseSync(file)
  old.exec(`
    INSERT INTO "Unit" ("id", "name", "symbol", "createdAt", "updatedAt") VALUES ('u', 'u', 'u', '', '');
    INSERT INTO "StocktakeSession" ("id", "label", "status", "createdAt", "updatedAt")
    VALUES ('open', '', 'open', '', ''), ('done', '', 'completed', '', '')`)
  // the stock of the start, the count, and the stock when it was counted
  const lines = {
    'confirmed after sales': [10, 10, 8],
    'confirmed below zero': [-3, 0, -3],
    counted: [10, 7, 8],
    'not counted': [10, null, null],
  }
  for (const [name, [expected = null, counted = null, balance = null]] of Object.entries(lines)) {
    old
      .prepare(`
        INSERT INTO "Product" ("id", "sku", "name", "unitId", "purchasePriceCents", "sellingPriceCents", "taxRateBps",
          "createdAt", "updatedAt")
        VALUES (?1, ?1, ?1, 'u', 0, 0, 0, '', '')`)
      .run(name)
    // Both stocktakes get equal lines, so a difference between them afterwards comes from their
    // status alone.
    for (const stocktake of ['open', 'done'])
      old
        .prepare(`
          INSERT INTO "StocktakeLine" ("id", "stocktakeId", "productId", "expectedQty", "countedQty", "balanceWhenCounted")
          VALUES (?, ?, ?, ?, ?, ?)`)
        .run(`${stocktake} ${name}`, stocktake, name, expected, counted, balance)
  }

  applyBundledMigrations(file, MIGRATIONS)
  const db = openDatabase(file)
  const figures = (id: string) =>
    findStocktake(db, id).lines.map(line => [
      line.productName,
      line.expectedQty,
      line.countedQty,
      line.variance,
    ])
  // The first line was confirmed as 10 when the books said 8. Left so, completing would book 10 -
  // 8 = 2 and put two sold items back; now it is 8 - 8 = 0. Below zero, the shelf holds 0 and the
  // books -3, so 3 is still booked. A real count stays: 7 - 8 = -1.
  expect(figures('open')).toEqual([
    ['confirmed after sales', 8, 8, 0],
    ['confirmed below zero', -3, 0, 3],
    ['counted', 8, 7, -1],
    ['not counted', 0, null, null],
  ])
  expect(figures('done')[0]).toEqual(['confirmed after sales', 8, 10, 2]) // as it was booked
  db.close()
})
