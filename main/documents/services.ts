import type { Db } from '#main/runtime/index.ts'
import type { SalesOptions } from '#main/sales/index.ts'
import { DocumentAssembler } from './assembly/document-assembler.ts'
import { ConfigurationService } from './configuration/configuration-service.ts'
import { seedDefaults } from './configuration/records.ts'
import { type PaperOptions, PrintRunner } from './output/print-runner.ts'
import { PrintingService } from './printing-service.ts'

export interface DocumentsOptions extends PaperOptions, Pick<SalesOptions, 'getBusinessTrack'> {}

export type DocumentsServices = ReturnType<typeof createDocumentsServices>

export function createDocumentsServices(db: Db, options: DocumentsOptions) {
  const runner = new PrintRunner(options)
  return {
    /** Other subsystems print and save their pages with it too. */
    runner,
    configuration: new ConfigurationService(db),
    printing: new PrintingService(db, new DocumentAssembler(db, options.getBusinessTrack), runner),
    seedDefaults: () => seedDefaults(db),
  }
}
