/*
 * Builds the services of the settings over one database handle. The function that applies a VAT
 * rate to the products comes from outside and goes to the system settings alone.
 */
import type { Db } from '#main/runtime/index.ts'
import { BranchService } from './branch-service.ts'
import { InvoiceSettingsService } from './invoice-settings-service.ts'
import { OwnPasswordService } from './own-password-service.ts'
import { SettingsSeedService } from './settings-seed-service.ts'
import { type ApplyVatToAllProducts, SystemSettingsService } from './system-settings-service.ts'
import { ZatcaConfigurationService } from './zatca-configuration-service.ts'

interface SettingsOptions {
  /** Injected from the catalog, which settings may not import. */
  readonly applyVatToAllProducts: ApplyVatToAllProducts
}

/**
 * Derived from the function below, so a service added there is known to the handlers without a
 * second declaration.
 */
export type SettingsServices = ReturnType<typeof createSettingsServices>

export function createSettingsServices(db: Db, { applyVatToAllProducts }: SettingsOptions) {
  return {
    branch: new BranchService(db),
    system: new SystemSettingsService(db, applyVatToAllProducts),
    invoice: new InvoiceSettingsService(db),
    zatca: new ZatcaConfigurationService(db),
    ownPassword: new OwnPasswordService(db),
    seed: new SettingsSeedService(db),
  }
}
