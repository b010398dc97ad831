/*
 * Creates and updates units, whose symbols have to be unique like their names. Each change checks
 * both, writes the row, then the audit record, in one transaction. The base class handles enabling
 * and disabling, and calls `checkDisabling` here before it disables a unit.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CreateUnitInput, SafeUnitSummary, UpdateUnitInput } from '#contract/catalog.ts'
import { refusal } from '#contract/domain-error.ts'
import { catalogMessages } from '#contract/messages/catalog-messages.ts'
import { ReferenceService } from './reference-service.ts'
import { mapSafeUnit } from './safe-references.ts'
import { type Unit, UnitRepository } from './unit-repository.ts'

export class UnitService extends ReferenceService<Unit, SafeUnitSummary> {
  protected readonly entity = 'Unit'
  protected readonly records = new UnitRepository(this.db)
  protected readonly mapSafe = mapSafeUnit

  create(input: CreateUnitInput, actor: AuthenticatedUser): SafeUnitSummary {
    const { name, symbol } = input
    return this.db.transaction(tx => {
      this.refuseTakenName(name)
      this.#refuseTakenSymbol(symbol)
      const unit = this.records.create(tx, input)
      this.recordReferenceChange(tx, unit, { actor, verb: 'create', newValue: { name, symbol } })
      return this.summaryOf(unit)
    })
  }

  update({ unitId, ...fields }: UpdateUnitInput, actor: AuthenticatedUser): SafeUnitSummary {
    const { name, symbol } = fields
    return this.db.transaction(tx => {
      // The audit record needs the old name and symbol, so they are read before the update.
      const before = this.existing(unitId)
      this.refuseTakenName(name, unitId)
      // Runs after the name check, so when both are taken the name is reported. The unit's own id
      // is passed, so it may keep its symbol.
      this.#refuseTakenSymbol(symbol, unitId)
      const unit = this.records.update(tx, unitId, fields)
      this.recordReferenceChange(tx, unit, {
        actor,
        verb: 'update',
        oldValue: { name: before.name, symbol: before.symbol },
        newValue: { name, symbol },
      })
      return this.summaryOf(unit)
    })
  }

  /**
   * Inactive products count too, so even one of them keeps the unit active.
   */
  protected override checkDisabling(id: string): void {
    if (this.records.countProducts(id) > 0) throw refusal(catalogMessages.unitInUse)
  }

  #refuseTakenSymbol(symbol: string, exceptFor?: string): void {
    const holder = this.records.findBySymbol(symbol)
    if (holder && holder.id !== exceptFor) throw refusal(catalogMessages.unitSymbolTaken, { field: 'symbol' })
  }
}
