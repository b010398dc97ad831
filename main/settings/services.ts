import { join } from 'node:path'
import type { Db } from '#main/runtime/index.ts'
import { AssistantSettingsService } from './assistant-settings-service.ts'
import { BranchService } from './branch-service.ts'
import { InvoiceSettingsService } from './invoice-settings-service.ts'
import { OwnPasswordService } from './own-password-service.ts'
import { SettingsSeedService } from './settings-seed-service.ts'
import { type ApplyVatToAllProducts, SystemSettingsService } from './system-settings-service.ts'
import { ZatcaConfigurationService } from './zatca-configuration-service.ts'

export interface SettingsOptions {
  /** Injected from the catalog, which settings may not import. */
  readonly applyVatToAllProducts: ApplyVatToAllProducts
  /** Holds the installation's secret. */
  readonly userDataFolder?: string
}

export type Phase15Services = ReturnType<typeof createPhase15Services>

export function createPhase15Services(db: Db, options: SettingsOptions) {
  const { applyVatToAllProducts, userDataFolder = '.data' } = options
  return {
    branch: new BranchService(db),
    system: new SystemSettingsService(db, applyVatToAllProducts),
    invoice: new InvoiceSettingsService(db),
    zatca: new ZatcaConfigurationService(db),
    ownPassword: new OwnPasswordService(db),
    assistant: new AssistantSettingsService(db, join(userDataFolder, 'installation.key')),
    seed: new SettingsSeedService(db),
  }
}
