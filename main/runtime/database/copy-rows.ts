import type { SQL } from 'drizzle-orm'
import type { Reader } from './reader.ts'
import type { RecordTable } from './rows.ts'
import type { Tx } from './transaction.ts'

type Row = Readonly<Record<string, unknown>>

interface Exceptions {
  /** Fields that each database keeps for itself, with their initial values; undefined means the column's default. */
  readonly own?: Row
  /** Fields computed from both rows when the database already has the row. */
  readonly merged?: Readonly<Record<string, SQL>>
}

/** Copies a table's rows from another database over the same rows of this one, and says if there were any. */
export function copyRows(
  source: Reader,
  tx: Tx,
  table: RecordTable,
  { own = {}, merged }: Exceptions = {},
): boolean {
  const rows: Row[] = source.select().from(table).all()
  for (const row of rows) {
    const copied = strip(row, ['seq', 'updatedAt', ...Object.keys(own)])
    tx.insert(table)
      .values({ ...copied, ...own })
      .onConflictDoUpdate({
        target: table.id,
        set: { ...strip(copied, ['id', 'createdAt']), ...merged },
      })
      .run()
  }
  return rows.length > 0
}

const strip = (row: Row, fields: readonly string[]): Row =>
  Object.fromEntries(Object.entries(row).filter(([field]) => !fields.includes(field)))
