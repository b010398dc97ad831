/*
 * Inserts rows straight into the sale table, for tests that need many documents but not the steps
 * of a real completion.
 */
import { insertRow, newId } from '#main/runtime/index.ts'
import { sales } from './tables.ts'
import type { TestRegister } from './test-register.ts'

type Fields = Partial<typeof sales.$inferInsert>

/** Many completed documents of 0.10 without lines, numbered from "OLD-0". Returns their ids. */
export function insertDocuments(
  shop: TestRegister,
  count: number,
  fieldsOf: (index: number) => Fields,
): string[] {
  const amounts = { subtotalCents: 10, discountCents: 0, taxCents: 1, totalCents: 10 }
  const sale = { ...amounts, status: 'completed', saleType: 'cash', cashierUserId: shop.owner.id } as const
  return shop.db.transaction(tx =>
    Array.from({ length: count }, (_, index) => {
      // The caller's fields come last and may replace any default, even the id, so the id returned
      // is read from the row. Index 2 gives "OLD-2" unless replaced.
      const row = { ...sale, id: newId(), invoiceNumber: `OLD-${index}`, ...fieldsOf(index) }
      insertRow(tx, sales, row)
      return row.id
    }),
  )
}

/** A moment early in 2026. */
export const minute = (minutes: number): string => new Date(Date.UTC(2026, 0, 1, 0, minutes)).toISOString()
