import { eq } from 'drizzle-orm'
import { countRows, type Exact, mustExist, type Reader, type Tx } from '#main/runtime/index.ts'
import { products, units } from '../tables.ts'
import { ReferenceRepository } from './reference-repository.ts'

export type Unit = typeof units.$inferSelect
type NewUnit = typeof units.$inferInsert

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

  create<const Given extends NewUnit>(tx: Tx, unit: Exact<Given, NewUnit>): Unit {
    const row: NewUnit = unit
    return tx.insert(units).values(row).returning().get()
  }

  update<const Given extends Partial<Unit>>(tx: Tx, id: string, changes: Exact<Given, Unit>): Unit {
    const row: Partial<Unit> = changes
    return mustExist(tx.update(units).set(row).where(eq(units.id, id)).returning().get())
  }
}
