import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { EInvoiceState } from '#contract/sales.ts'

export interface ShownInvoice extends SafeSaleSummary {
  /** Null: it has none. Absent: unknown, which must not be shown as "Local only". */
  readonly eInvoice?: EInvoiceState | null
}

/** Adds each document's e-invoice. The documents are shown even when these can't be read. */
export async function withEInvoices(
  sales: readonly SafeSaleSummary[],
  mayView: boolean,
): Promise<readonly ShownInvoice[]> {
  if (!mayView || sales.length === 0) return sales
  const states = await ipcClient.sales.eInvoiceStates(sales.map(({ id }) => id)).catch(() => undefined)
  if (!states) return sales
  return sales.map(sale => ({ ...sale, eInvoice: states.find(({ saleId }) => saleId === sale.id) ?? null }))
}
