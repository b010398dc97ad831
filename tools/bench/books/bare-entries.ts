/*
 * Sets the floor that posting is held against: the same journal rows, written by prepared inserts
 * alone. Accounts, entries and lines are read into memory from the given journal, and the accounts
 * go into the other shop before the clock starts. The timed part then writes each entry followed
 * by its lines.
 */
import type { DatabaseSync, SQLInputValue } from 'node:sqlite'
import { openBenchShop } from '../bench-shop.ts'

type Row = Record<string, SQLInputValue>
const IN_A_TRANSACTION = 200

/** Writes the journal's first entries into another copy of the big shop, and returns the microseconds for each. */
export async function bareEntries(
  bigShopFile: string,
  journal: DatabaseSync,
  count: number,
): Promise<number> {
  const rowsOf = (sql: string) => journal.prepare(sql).all() as Row[]
  const accounts = rowsOf('SELECT * FROM "Account" ORDER BY "seq"')
  const entries = rowsOf(`SELECT * FROM "JournalEntry" WHERE "number" <= ${count} ORDER BY "number"`)
  // Grouped ahead of time, so that the timed loop finds an entry's lines with one map lookup.
  const lines = Map.groupBy(
    rowsOf(`
      SELECT "JournalLine".* FROM "JournalEntry" JOIN "JournalLine" ON "entryId" = "JournalEntry"."id"
      WHERE "number" <= ${count}`),
    line => line.entryId,
  )
  const shop = await openBenchShop(bigShopFile)
  const { bare } = shop
  function inserter(table: string, [model]: readonly Row[]) {
    // The first row names the columns for all rows, so the table needs at least one. `seq` is left
    // out and the new database numbers the rows itself.
    const columns = Object.keys(model ?? {}).filter(column => column !== 'seq')
    const insert = bare.prepare(
      `INSERT INTO "${table}" (${columns.map(name => `"${name}"`)}) VALUES (${columns.map(() => '?')})`,
    )
    return (row: Row) => insert.run(...columns.map(column => row[column] ?? null))
  }
  accounts.forEach(inserter('Account', accounts))
  const insertEntry = inserter('JournalEntry', entries)
  const insertLine = inserter('JournalLine', [...(lines.values().next().value ?? [])])
  const start = performance.now()
  for (let from = 0; from < entries.length; from += IN_A_TRANSACTION) {
    // 450 entries make three transactions, of 200, 200 and 50.
    bare.exec('BEGIN IMMEDIATE')
    for (const entry of entries.slice(from, from + IN_A_TRANSACTION)) {
      insertEntry(entry)
      for (const line of lines.get(entry.id) ?? []) insertLine(line)
    }
    bare.exec('COMMIT')
  }
  const microseconds = ((performance.now() - start) * 1000) / entries.length
  await shop.close()
  return microseconds
}
