import type { Db } from '#main/runtime/index.ts'
import { ConfigurationService } from './configuration/configuration-service.ts'
import { seedDefaults } from './configuration/records.ts'
import { type PaperOptions, PrintRunner } from './output/print-runner.ts'

export type DocumentsOptions = PaperOptions

export type Phase5Services = ReturnType<typeof createPhase5Services>

export function createPhase5Services(db: Db, options: DocumentsOptions) {
  return {
    runner: new PrintRunner(options),
    configuration: new ConfigurationService(db),
    seedDefaults: () => seedDefaults(db),
  }
}
