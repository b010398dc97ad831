import type { BackgroundJobs, Db } from '#main/runtime/index.ts'
import { ChartService } from './chart/chart-service.ts'
import { PostingPasses } from './posting/posting-passes.ts'
import { procurementLedger } from './posting/procurement-ledger.ts'
import { createStatements } from './statements/statements.ts'

export interface AccountingOptions {
  readonly jobs: BackgroundJobs
}

export type AccountingServices = ReturnType<typeof createAccountingServices>

export function createAccountingServices(db: Db, { jobs }: AccountingOptions) {
  const passes = new PostingPasses(db, jobs)
  return {
    db,
    passes,
    chart: new ChartService(db),
    statements: createStatements(db, passes),
    /** For buying, which stands below the books. */
    ledger: procurementLedger(passes),
  }
}
