/*
 * Reads the status and type of one document's e-invoice by its sale id, with a query prepared once
 * and given the id at each call.
 */
import { eq } from 'drizzle-orm'
import type { EInvoiceState } from '#contract/sales.ts'
import { zatcaInvoices } from '#main/einvoicing/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'

/**
 * The selected keys are those of `EInvoiceState`, so a row is returned without mapping.
 */
const selectState = prepared((db, saleId: Slot<string>) =>
  db
    .select({
      saleId: zatcaInvoices.saleId,
      status: zatcaInvoices.status,
      invoiceType: zatcaInvoices.invoiceType,
    })
    .from(zatcaInvoices)
    .where(eq(zatcaInvoices.saleId, saleId)),
)

/** Undefined for a document that has no e-invoice. */
export const eInvoiceStateOf = (db: Reader, saleId: string): EInvoiceState | undefined =>
  selectState.get(db, saleId)
