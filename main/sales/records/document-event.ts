import { enqueueSyncEvent, type Tx } from '#main/runtime/index.ts'
import { buildSalePayload } from './sale-payload.ts'
import { requireSale, type SaleRecord } from './sale-record.ts'

/** The last step of a document's transaction: reads the document back and writes its outbox event. */
export function enqueueDocumentEvent(tx: Tx, saleId: string): SaleRecord {
  const sale = requireSale(tx, saleId)
  enqueueSyncEvent(tx, {
    entityType: 'sale',
    entityId: saleId,
    operation: sale.kind === 'return' ? 'returned' : 'completed',
    payload: buildSalePayload(sale),
  })
  return sale
}
