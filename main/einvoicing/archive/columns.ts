// The columns of the archive's three tables, in their order.
import type { ArchivedRecord } from './archived-rows.ts'
import { type CsvColumns, freeText } from './csv.ts'
import type { selectJournal, selectResponses } from './queries.ts'

/**
 * Both names are paths relative to the archive folder. A document that was never signed has
 * neither, so its two cells stay empty.
 */
export type IndexRow = ArchivedRecord & { readonly signedFile?: string; readonly clearedFile?: string }

/**
 * The keys become the heading line and the functions run in the same key order, so moving an entry
 * moves heading and cells together.
 */
export const INDEX_COLUMNS: CsvColumns<IndexRow> = {
  invoice_number: row => freeText(row.invoiceNumber),
  kind: row => row.kind,
  zatca_type: row => row.invoiceType,
  zatca_subtype: row => row.invoiceSubtype,
  original_invoice: row => freeText(row.originalInvoiceNumber),
  reason: row => freeText(row.reason),
  uuid: row => row.uuid,
  icv: row => row.icv,
  pih: row => row.pih,
  xml_hash: row => row.xmlHash,
  zatca_status: row => row.status,
  issued_at: row => row.issuedAt,
  total_sar: row => riyals(row.totalCents),
  vat_sar: row => riyals(row.taxCents),
  responses: row => row.attempts.length,
  // An empty list of attempts gives undefined here, which becomes an empty cell.
  last_outcome: row => row.attempts.at(-1)?.outcome,
  signed_xml: row => row.signedFile,
  cleared_xml: row => row.clearedFile,
}

/**
 * The row type comes from the query itself, so a column that it stops selecting fails the type
 * check here.
 */
export const RESPONSE_COLUMNS: CsvColumns<ReturnType<typeof selectResponses.all>[number]> = {
  invoice_number: row => freeText(row.invoiceNumber),
  uuid: row => row.uuid,
  attempt: row => row.attemptNumber,
  submitted_at: row => row.submittedAt,
  outcome: row => row.outcome,
  http_status: row => row.responseStatus,
  response: row => freeText(row.responseBody),
}

export const AUDIT_COLUMNS: CsvColumns<ReturnType<typeof selectJournal.all>[number]> = {
  id: row => row.id,
  at: row => row.at,
  entity: row => row.entity,
  entity_id: row => row.entityId,
  sale_id: row => row.saleId,
  action: row => row.action,
  detail: row => freeText(row.detail),
}

/**
 * Keeps two decimals, so 11550 becomes 115.50 and 5 becomes 0.05. Null stays null and ends as an
 * empty cell, which keeps an unknown total apart from 0.00.
 */
const riyals = (cents: number | null): string | null => (cents === null ? null : (cents / 100).toFixed(2))
