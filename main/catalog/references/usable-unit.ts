import { desc, eq, or } from 'drizzle-orm'
import type { Tx } from '#main/runtime/index.ts'
import { units } from '../tables.ts'

/** The first active unit. In a catalog that has none, this one, which is made when it is missing. */
export function usableUnitId(tx: Tx, unit: { readonly name: string; readonly symbol: string }): string {
  const existing = tx
    .select({ id: units.id })
    .from(units)
    // a disabled unit of this name or symbol leaves no room for a new one
    .where(or(eq(units.isActive, true), eq(units.name, unit.name), eq(units.symbol, unit.symbol)))
    .orderBy(desc(units.isActive), units.seq)
    .get()
  return (existing ?? tx.insert(units).values(unit).returning({ id: units.id }).get()).id
}
