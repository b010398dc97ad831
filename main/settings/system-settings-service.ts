/*
 * Reads and saves the one row of system settings, and passes its tax rate on to the products. The
 * rate crosses this boundary as `defaultTaxRate` but is stored in basis points. An update writes
 * the row, applies the stored rate and records the change in one transaction, so a throw in any
 * step undoes the steps before it.
 */
import { fromBasisPoints, toBasisPoints } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { SystemSettingsSummary, UpdateSystemSettingsInput } from '#contract/settings.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, findRow, type Tx } from '#main/runtime/index.ts'
import { ONLY_ROW, SYSTEM_DEFAULTS, systemSettings } from './tables.ts'

/** Sets the rate on every product; returns how many changed. */
export type ApplyVatToAllProducts = (tx: Tx, rateBps: number) => number

export class SystemSettingsService {
  readonly #db: Db
  readonly #applyVatToAllProducts: ApplyVatToAllProducts

  constructor(db: Db, applyVatToAllProducts: ApplyVatToAllProducts) {
    this.#db = db
    this.#applyVatToAllProducts = applyVatToAllProducts
  }

  getSystem(): SystemSettingsSummary {
    return summaryOf(findRow(this.#db, systemSettings, ONLY_ROW))
  }

  updateSystem(input: UpdateSystemSettingsInput, actor: AuthenticatedUser): SystemSettingsSummary {
    const { defaultTaxRate, ...fields } = input
    const change = { ...fields, defaultTaxRateBps: toBasisPoints(defaultTaxRate) }
    return this.#db.transaction(tx => {
      // The first save inserts the row, and columns missing from `change` get their defaults;
      // later saves overwrite only what `change` holds. `returning` gives the whole stored row, so
      // the steps below use stored values, not the input.
      const settings = tx
        .insert(systemSettings)
        .values({ id: ONLY_ROW, ...change })
        .onConflictDoUpdate({ target: systemSettings.id, set: change })
        .returning()
        .get()
      const { currencyCode, defaultTaxRateBps, barcodeScanMode, expiryWarningDays } = settings
      // Runs at each save, even if the rate stayed the same.
      this.#applyVatToAllProducts(tx, defaultTaxRateBps)
      recordChange(tx, {
        actor,
        action: 'settings.system.update',
        entity: 'SystemSettings',
        entityId: settings.id,
        newValue: { currencyCode, defaultTaxRateBps, barcodeScanMode, expiryWarningDays },
      })
      return summaryOf(settings)
    })
  }
}

/**
 * The default parameter applies to undefined only: until a row is stored, readers see the
 * defaults, and reading writes nothing.
 */
const summaryOf = (
  settings: Omit<SystemSettingsSummary, 'defaultTaxRate'> = SYSTEM_DEFAULTS,
): SystemSettingsSummary => ({
  ...settings,
  defaultTaxRate: fromBasisPoints(settings.defaultTaxRateBps),
})
