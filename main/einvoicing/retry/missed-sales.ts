import { setImmediate } from 'node:timers/promises'
import { sql } from 'drizzle-orm'
import type { InvoiceKind } from '#contract/sales.ts'
import { preparedSql, type Reader, type Slot } from '#main/runtime/index.ts'
import type { DueSales } from './due-sales.ts'

/** About a millisecond of reading; some tens when the disk has to be asked. */
const SLICE = 500

/** A sale's place in the order of completion. */
interface Place {
  readonly completedAt: string
  readonly seq: number
}

interface Candidate extends Place {
  readonly id: string
  readonly invoiceKind: InvoiceKind | null
  readonly isIssued: 0 | 1
}

const selectSlice = preparedSql(
  (completedAt: Slot<string>, seq: Slot<number>, until: Slot<string>, limit: Slot<number>) => sql<Candidate>`
    SELECT "id", "completedAt", "seq", "invoiceKind",
      EXISTS (SELECT 1 FROM "ZatcaInvoice" WHERE "saleId" = "Sale"."id") AS "isIssued"
    FROM "Sale" INDEXED BY "Sale_status_completedAt_idx"
    WHERE "status" = 'completed' AND ("completedAt", "seq") > (${completedAt}, ${seq}) AND "completedAt" <= ${until}
    ORDER BY "completedAt", "seq" LIMIT ${limit}`,
)

/**
 * Finds completed sales without an e-invoice. The first search after a start reads every due sale, in slices;
 * later ones go on from the last sale up to which none was missing.
 */
export class MissedSales {
  readonly #db: Reader
  #checked: { readonly scope: string; readonly upTo: Place } | undefined

  constructor(db: Reader) {
    this.#db = db
  }

  /** Their ids, the oldest first. */
  async find(due: DueSales, limit: number, signal: AbortSignal): Promise<string[]> {
    const scope = `${due.kinds} ${due.from}`
    let after = this.#checkedUpTo(scope, due.until) ?? { completedAt: due.from, seq: 0 }
    this.#checked = { scope, upTo: after }
    const missed: string[] = []
    for (;;) {
      await setImmediate()
      signal.throwIfAborted()
      const slice = selectSlice.all(this.#db, after.completedAt, after.seq, due.until, SLICE)
      for (const sale of slice) {
        if (!sale.isIssued && due.kinds.includes(sale.invoiceKind ?? 'simplified')) missed.push(sale.id)
        if (missed.length === limit) return missed
        if (missed.length === 0) this.#checked = { scope, upTo: sale }
        after = sale
      }
      if (slice.length < SLICE) return missed
    }
  }

  #checkedUpTo(scope: string, until: string): Place | undefined {
    if (this.#checked?.scope !== scope) return undefined
    // after the clock was set back, new sales are dated before the place that was reached
    return this.#checked.upTo.completedAt <= until ? this.#checked.upTo : undefined
  }
}
