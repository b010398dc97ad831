/*
 * Runs drizzle queries on a small database in memory and checks the records that come back: the
 * type of each column, the null that stands for an unmatched join, and the place of nested fields.
 * The tests share one database and only read from it, so their order doesn't matter.
 */
import { eq, sql } from 'drizzle-orm'
import { integer, sqliteTable, text } from 'drizzle-orm/sqlite-core'
import { beforeAll, expect, test } from 'vitest'
import { type Db, openDatabase } from './database.ts'

const shops = sqliteTable('Shop', { id: text().notNull(), open: integer({ mode: 'boolean' }).notNull() })
const tills = sqliteTable('Till', { id: text().notNull(), shopId: text(), note: text() })
let db: Db

beforeAll(() => {
  db = openDatabase(':memory:')
  // The till t2 has no shop, which gives the left join a row without a match, while t1 has a match
  // but an empty note.
  db.execute(`
    CREATE TABLE "Shop" ("id" TEXT NOT NULL, "open" INTEGER NOT NULL) STRICT;
    CREATE TABLE "Till" ("id" TEXT NOT NULL, "shopId" TEXT, "note" TEXT) STRICT;
    INSERT INTO "Shop" VALUES ('s1', 1);
    INSERT INTO "Till" VALUES ('t1', 's1', NULL), ('t2', NULL, 'spare')`)
})

test('columns come back in the type that the table names, by all and by get', () => {
  // The table stores 1, and the boolean mode of the column turns it into true.
  const shop = { id: 's1', open: true }
  expect(db.select().from(shops).all()).toEqual([shop])
  expect(db.select().from(shops).get()).toEqual(shop)
  expect(db.select().from(shops).where(eq(shops.id, 'none')).get()).toBeUndefined()
})

test('a record that the join found no row for is null as a whole; an empty column of a found one is not', () => {
  const joined = db.select().from(tills).leftJoin(shops, eq(shops.id, tills.shopId)).orderBy(tills.id).all()
  expect(joined).toEqual([
    { Till: { id: 't1', shopId: 's1', note: null }, Shop: { id: 's1', open: true } },
    { Till: { id: 't2', shopId: null, note: 'spare' }, Shop: null },
  ])
})

test('expressions and nested fields keep their place and their type', () => {
  // `mapWith` gives this expression a decoder of its own, while the `min` below keeps the value as
  // SQLite returns it.
  const counted = sql<number>`count(*)`.mapWith(Number).as('counted')
  expect(
    db
      .select({ of: { tills: counted }, first: sql`min(${tills.id})` })
      .from(tills)
      .all(),
  ).toEqual([{ of: { tills: 2 }, first: 't1' }])
})
