/*
 * Forwards each call to where the work is done and adds no rules or state of its own. The search
 * for sales goes to the correction service and is asynchronous. Purchases, the list and the report
 * are read synchronously by plain functions that get the database handle as an argument. No method
 * needs another to have run first.
 */
import type {
  ReturnablePurchaseSummary,
  ReturnableSaleSummary,
  ReturnListQuery,
  ReturnListResult,
  ReturnReportSummary,
  ReturnSearchQuery,
} from '#contract/returns.ts'
import type { Reader } from '#main/runtime/index.ts'
import type { CorrectionService } from '../corrections/correction-service.ts'
import { listReturns, reportReturns } from './return-history.ts'
import { searchReturnablePurchases } from './returnable-purchases.ts'

/** What the returns screen reads: the documents that can be returned, and the returns of both kinds. */
export class ReturnsService {
  readonly #db: Reader
  readonly #corrections: CorrectionService

  constructor(db: Reader, corrections: CorrectionService) {
    this.#db = db
    this.#corrections = corrections
  }

  searchSales(query: ReturnSearchQuery): Promise<ReturnableSaleSummary[]> {
    return this.#corrections.searchReturnable(query)
  }

  searchPurchases(query: ReturnSearchQuery): ReturnablePurchaseSummary[] {
    return searchReturnablePurchases(this.#db, query)
  }

  list(query: ReturnListQuery): ReturnListResult {
    return listReturns(this.#db, query)
  }

  report(): ReturnReportSummary {
    return reportReturns(this.#db)
  }
}
