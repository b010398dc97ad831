import type { Db } from '#main/runtime/index.ts'
import type { SalesOptions } from '#main/sales/index.ts'
import { DocumentAssembler } from './assembly/document-assembler.ts'
import { ConfigurationService } from './configuration/configuration-service.ts'
import { seedDefaults } from './configuration/records.ts'
import { type PaperOptions, PrintRunner } from './output/print-runner.ts'
import { PrintingService } from './printing-service.ts'

export interface DocumentsOptions extends PaperOptions, Pick<SalesOptions, 'getBusinessTrack'> {
  /** False while no e-invoice can be signed: a receipt then doesn't wait for its code. */
  readonly canSignEInvoices?: () => boolean
}

export type DocumentsServices = ReturnType<typeof createDocumentsServices>

export function createDocumentsServices(db: Db, options: DocumentsOptions) {
  const runner = new PrintRunner(options)
  const assembler = new DocumentAssembler(db, options.getBusinessTrack)
  return {
    /** Other subsystems print and save their pages with it too. */
    runner,
    configuration: new ConfigurationService(db),
    printing: new PrintingService(db, assembler, runner, options.canSignEInvoices),
    seedDefaults: () => seedDefaults(db),
  }
}
