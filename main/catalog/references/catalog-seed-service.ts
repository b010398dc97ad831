import type { Db } from '#main/runtime/index.ts'
import { UnitRepository } from './unit-repository.ts'

const DEFAULT_UNITS = [
  { name: 'Piece', symbol: 'pc' },
  { name: 'Kilogram', symbol: 'kg' },
  { name: 'Liter', symbol: 'L' },
  { name: 'Box', symbol: 'box' },
]

export class CatalogSeedService {
  readonly #db: Db
  readonly #units: UnitRepository

  constructor(db: Db) {
    this.#db = db
    this.#units = new UnitRepository(db)
  }

  /** A shop that has units of its own, even disabled ones, gets none. */
  seedDefaults(): void {
    this.#db.transaction(tx => {
      if (this.#units.countAll() > 0) return
      for (const unit of DEFAULT_UNITS) this.#units.create(tx, unit)
    })
  }
}
