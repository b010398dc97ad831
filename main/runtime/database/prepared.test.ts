/*
 * Checks how values reach SQLite through the query layer: as slots of prepared queries, as fields
 * of rows and as parameters of plain SQL. The two queries at the top are built once and shared, so
 * their tests also show that nothing of one run or one database sticks to them. The other tests
 * feed in wrong or unusual values, which have to fail loudly instead of being dropped or turned
 * into something else.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { products, units } from '#main/catalog/tables.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestDatabase } from '#main/testing/test-database.ts'
import { prepared, type Slot } from './prepared.ts'
import { findRow, insertRow, updateRow } from './rows.ts'
import type { Tx } from './transaction.ts'

/**
 * One slot fills two columns here. The id and the creation time are not given, so they have to be
 * made anew at each run.
 */
const addUnit = prepared((tx: Tx, name: Slot<string>, isActive: Slot<boolean>) =>
  tx.insert(units).values({ name, symbol: name, isActive }).returning(),
)
const selectUnits = prepared((db, isActive: Slot<boolean>) =>
  db.select({ name: units.name }).from(units).where(eq(units.isActive, isActive)),
)

test('a prepared query runs on any database, with a new id and the current time at every run', async () => {
  using clock = testClock('2027-01-01T00:00:00.000Z')
  const [one, other] = [openTestDatabase(), openTestDatabase()]
  const box = one.transaction(tx => addUnit.get(tx, 'box', true))
  await clock.advance(1000)
  const crate = one.transaction(tx => addUnit.get(tx, 'crate', false))
  expect(crate?.id).not.toBe(box?.id)
  expect(crate).toMatchObject({ isActive: false, createdAt: '2027-01-01T00:00:01.000Z' })
  // The first call compiles the query on `one`; the second uses the same compiled query on
  // `other`, which has no such unit.
  expect([selectUnits.all(one, true), selectUnits.all(other, true)]).toEqual([[{ name: 'box' }], []])
})

test('a row is changed only in the columns that are given, and must exist', async () => {
  using clock = testClock('2027-01-01T00:00:00.000Z')
  const db = openTestDatabase()
  // An undefined field counts as not given, so `isActive` gets its default, true, as the check
  // below shows.
  db.transaction(tx => insertRow(tx, units, { id: 'u', name: 'Box', symbol: 'box', isActive: undefined }))
  for (const name of ['Case', 'Crate']) {
    await clock.advance(1000)
    db.transaction(tx => updateRow(tx, units, 'u', { name, symbol: undefined }))
  }
  expect(findRow(db, units, 'u')).toMatchObject({
    name: 'Crate',
    symbol: 'box',
    isActive: true,
    createdAt: '2027-01-01T00:00:00.000Z',
    updatedAt: '2027-01-01T00:00:02.000Z',
  })
  expect(() => db.transaction(tx => updateRow(tx, units, 'none', { name: 'x' }))).toThrow(
    expect.objectContaining({ code: 'P2025' }),
  )
})

test('a field without a column is refused, and not left out', () => {
  const db = openTestDatabase()
  const unit = { name: 'Box', symbol: 'box', colour: 'red' }
  // The first four are refused by the compiler as well, and each marker would itself be an error
  // if its call compiled. The last one compiles, so only the check at run time catches it.
  const writes: ((tx: Tx) => unknown)[] = [
    // @ts-expect-error no such column
    tx => insertRow(tx, units, unit),
    // @ts-expect-error no such column
    tx => updateRow(tx, units, 'u', { ...unit }),
    // @ts-expect-error no such column
    tx => tx.insert(units).values([unit]).run(),
    // @ts-expect-error no such column
    tx => tx.update(units).set(unit).run(),
    tx => {
      // The inserted values are proper columns; "colour" comes in only through the update on
      // conflict.
      const { name, symbol } = unit
      const { id: target } = units
      return tx.insert(units).values({ name, symbol }).onConflictDoUpdate({ target, set: unit }).run()
    },
  ]
  for (const write of writes)
    expect(() => db.transaction(tx => void write(tx))).toThrow('"Unit" has no column for "colour"')
})

test('whole numbers are bound as integers, and what is no number is not bound as NULL', () => {
  const db = openTestDatabase()
  // Between integers SQLite drops the remainder, so 7 / 2 is 3. Bound as a real number, the 2
  // would give 3.5.
  expect(db.get(sql`SELECT 7 / ${2} AS "whole", 7 / ${2.5} AS "part"`)).toEqual({ whole: 3, part: 2.8 })
  expect(() => db.get(sql`SELECT ${Number.NaN}`)).toThrow('Cannot bind NaN')
})

test('a Date in place of a stored time fails, instead of shifting the values after it', () => {
  // `node:sqlite` takes an object in first place for a set of named parameters, so 'x' would slide
  // into the place of the date.
  expect(() => openTestDatabase().get(sql`SELECT ${new Date()}, ${'x'}`)).toThrow('Cannot bind an object')
})

test('a subquery among the selected columns refers to the outer row', () => {
  const db = openTestDatabase()
  db.transaction(tx => {
    insertRow(tx, units, { id: 'u', name: 'Box', symbol: 'box' })
    insertRow(tx, products, {
      sku: 'TEA',
      name: 'Tea',
      unitId: 'u',
      purchasePriceCents: 0,
      sellingPriceCents: 0,
      taxRateBps: 0,
    })
  })
  // The id needs its table's name in the finished SQL: SQLite looks up a bare "id" in the inner
  // table first, and the count would no longer depend on the unit.
  const total = sql<number>`(SELECT count(*) FROM ${products} WHERE ${products.unitId} = ${units.id})`
  expect(db.select({ total }).from(units).all()).toEqual([{ total: 1 }])
})
