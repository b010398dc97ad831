import { setImmediate } from 'node:timers/promises'
import { and, count, eq, lte, sql } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { ProcurementReportQuery } from '#contract/purchase-documents.ts'
import { findRow, prepared, type Reader, type Slot } from '#main/runtime/index.ts'
import { purchaseLineItems, purchases } from '../tables.ts'

const MAX_DOCUMENTS = 5000
const SCANNED_AT_ONCE = 250
/** A batch is some milliseconds of reading: so many lines, where a document itself counts as five. */
const BATCH_WEIGHT = 400
const DOCUMENT_WEIGHT = 5

const { id, status, supplierId, branchName, completedAt } = purchases

const selectNext = prepared((db, afterTime: Slot<string>, afterId: Slot<string>, to: Slot<string>) =>
  db
    .select({ id, status, supplierId, branchName, completedAt: sql<string>`${completedAt}` })
    .from(purchases)
    .where(and(sql`(${completedAt}, ${id}) > (${afterTime}, ${afterId})`, lte(completedAt, to)))
    .orderBy(completedAt, id)
    .limit(SCANNED_AT_ONCE),
)
const selectWithProduct = prepared((db, productId: Slot<string>) =>
  db
    .select({ id: purchaseLineItems.purchaseId })
    .from(purchaseLineItems)
    .where(eq(purchaseLineItems.productId, productId)),
)
const selectLineCount = prepared((db, purchaseId: Slot<string>) =>
  db.select({ lines: count() }).from(purchaseLineItems).where(eq(purchaseLineItems.purchaseId, purchaseId)),
)

/** The ids of the report's documents, oldest first, in batches that can each be read without holding the till. */
export async function selectDocuments(db: Reader, query: ProcurementReportQuery): Promise<string[][]> {
  const withProduct = query.productId
    ? new Set(selectWithProduct.all(db, query.productId).map(({ id }) => id))
    : undefined
  const batches: string[][] = []
  let documents = 0
  let weight = Number.POSITIVE_INFINITY
  for await (const document of candidates(db, query)) {
    if (document.status !== 'completed' || withProduct?.has(document.id) === false) continue
    if (query.supplierId && document.supplierId !== query.supplierId) continue
    if (query.branchName && document.branchName !== query.branchName) continue
    if (++documents > MAX_DOCUMENTS) throw refusal(procurementMessages.tooManyDocuments)
    if (weight >= BATCH_WEIGHT) {
      batches.push([])
      weight = 0
    }
    batches.at(-1)?.push(document.id)
    weight += DOCUMENT_WEIGHT + (selectLineCount.get(db, document.id)?.lines ?? 0)
  }
  return batches
}

/** The one document that is asked for, or all of the period: a filter may leave few of many years. */
async function* candidates(db: Reader, { purchaseId, from, to }: ProcurementReportQuery) {
  if (purchaseId) {
    const document = findRow(db, purchases, purchaseId)
    if (document) yield document
    return
  }
  // stored times have milliseconds, and are compared as text
  const end = new Date(to).toISOString()
  let last: { completedAt: string; id: string } | undefined = {
    completedAt: new Date(from).toISOString(),
    id: '',
  }
  while (last) {
    const scanned = selectNext.all(db, last.completedAt, last.id, end)
    yield* scanned
    last = scanned.at(-1)
    await setImmediate()
  }
}
