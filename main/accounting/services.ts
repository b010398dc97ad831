/*
 * Puts the accounting services together on one database. The statements, the ledger and the caller
 * get the same PostingPasses, so that object must be made first and is shared by whoever posts or
 * reads through these services.
 */
import type { BackgroundJobs, Db } from '#main/runtime/index.ts'
import { ChartService } from './chart/chart-service.ts'
import type { ViewerOptions } from './entries/open-attachment.ts'
import { PostingPasses } from './posting/posting-passes.ts'
import { procurementLedger } from './posting/procurement-ledger.ts'
import { createStatements } from './statements/statements.ts'

export interface AccountingOptions extends ViewerOptions {
  readonly jobs: BackgroundJobs
}

/**
 * Derived from the factory, so a service added there is typed here too.
 */
export type AccountingServices = ReturnType<typeof createAccountingServices>

export function createAccountingServices(db: Db, { jobs, openFile, temporaryFolder }: AccountingOptions) {
  const passes = new PostingPasses(db, jobs)
  return {
    db,
    passes,
    viewer: { openFile, temporaryFolder },
    chart: new ChartService(db),
    statements: createStatements(db, passes),
    /** For buying, which stands below the books. */
    ledger: procurementLedger(passes),
  }
}
