import { refusal } from '#contract/domain-error.ts'
import { importMessages } from '#contract/messages/product-import-messages.ts'
import type { Reader, Tx } from '#main/runtime/index.ts'
import { BrandRepository } from '../references/brand-repository.ts'
import { CategoryRepository } from '../references/category-repository.ts'
import { type Unit, UnitRepository } from '../references/unit-repository.ts'

/** The units, categories and brands that a file names, each looked up once in a run. */
export class ImportReferences {
  readonly #units: UnitRepository
  readonly #categories: CategoryRepository
  readonly #brands: BrandRepository
  readonly #unitBySymbol = new Map<string, Unit | undefined>()
  readonly #categoryIdByName = new Map<string, string>()
  readonly #brandIdByName = new Map<string, string>()

  constructor(db: Reader) {
    this.#units = new UnitRepository(db)
    this.#categories = new CategoryRepository(db)
    this.#brands = new BrandRepository(db)
  }

  resolveUnit(symbol: string): string {
    const unit = this.#unitBySymbol.getOrInsertComputed(symbol, () => this.#units.findBySymbol(symbol))
    if (!unit?.isActive) throw refusal(importMessages.unitUnknown, { detail: symbol })
    return unit.id
  }

  /** A disabled category is used as it is; a new name makes a new one. */
  resolveCategory(tx: Tx, name: string): string {
    return this.#categoryIdByName.getOrInsertComputed(
      name,
      () => (this.#categories.findByName(name) ?? this.#categories.create(tx, { name })).id,
    )
  }

  resolveBrand(tx: Tx, name: string): string {
    return this.#brandIdByName.getOrInsertComputed(
      name,
      () => (this.#brands.findByName(name) ?? this.#brands.create(tx, { name })).id,
    )
  }
}
