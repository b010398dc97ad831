import { join } from 'node:path'
import type { Db } from '#main/runtime/index.ts'
import { AssistantSettingsService } from './assistant-settings-service.ts'
import { BranchService } from './branch-service.ts'
import { type InvoiceSequences, InvoiceSettingsService } from './invoice-settings-service.ts'
import { OwnPasswordService } from './own-password-service.ts'
import { SettingsSeedService } from './settings-seed-service.ts'
import { type ApplyVatToAllProducts, SystemSettingsService } from './system-settings-service.ts'
import { ZatcaConfigurationService, type ZatcaConfigurationTable } from './zatca-configuration-service.ts'

/** What belongs to subsystems that read the settings themselves, and so can't be imported here. */
export interface SettingsOptions extends InvoiceSequences {
  readonly applyVatToAllProducts: ApplyVatToAllProducts
  readonly zatcaConfigurations: ZatcaConfigurationTable
  /** Holds what only this installation knows. */
  readonly userDataFolder?: string
}

export type Phase15Services = ReturnType<typeof createPhase15Services>

export function createPhase15Services(db: Db, options: SettingsOptions) {
  const { applyVatToAllProducts, zatcaConfigurations, userDataFolder = '.data' } = options
  return {
    branch: new BranchService(db),
    system: new SystemSettingsService(db, applyVatToAllProducts),
    invoice: new InvoiceSettingsService(db, options),
    zatca: new ZatcaConfigurationService(db, zatcaConfigurations),
    ownPassword: new OwnPasswordService(db),
    assistant: new AssistantSettingsService(db, join(userDataFolder, 'installation.key')),
    seed: new SettingsSeedService(db),
  }
}
