import { eq } from 'drizzle-orm'
import { countRows, mustExist, type Reader, type Tx } from '#main/runtime/index.ts'
import { products, units } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Unit = typeof units.$inferSelect

export class UnitRepository extends ReferenceRepository<Unit> {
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

  create(tx: Tx, unit: typeof units.$inferInsert): Unit {
    return tx.insert(units).values(unit).returning().get()
  }

  update(tx: Tx, id: string, changes: Partial<Unit>): Unit {
    return mustExist(tx.update(units).set(changes).where(eq(units.id, id)).returning().get())
  }
}
