/*
 * Gives units their table, and lets a search match the symbol as well as the name. `countAll` has
 * no condition, so disabled units count too, which the seeding relies on.
 */
import { eq } from 'drizzle-orm'
import { countRows, type Reader } from '#main/runtime/index.ts'
import { products, units } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Unit = typeof units.$inferSelect

export class UnitRepository extends ReferenceRepository<Unit, typeof units.$inferInsert> {
  constructor(db: Reader) {
    super(db, units, products.unitId, [units.name, units.symbol])
  }

  /** Case-sensitive; the symbol is trimmed. */
  findBySymbol(symbol: string): Unit | undefined {
    return this.findFirst(eq(units.symbol, symbol.trim()))
  }

  countAll(): number {
    return countRows(this.db, units)
  }
}
