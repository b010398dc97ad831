import { recordError } from '#main/runtime/index.ts'

/** Issues and submits the e-invoice of a committed document. E-invoicing stands above sales: assembly hands it in. */
export type ProcessSaleForZatca = (saleId: string) => Promise<unknown>

/** Resolves when the processing has ended, and never rejects. */
export type EInvoiceHandOff = (saleId: string) => Promise<void>

/** A failure of e-invoicing is only logged: the document is committed, and the customer has paid. */
export const processZatcaBestEffort =
  (processSale: ProcessSaleForZatca | undefined): EInvoiceHandOff =>
  async saleId => {
    try {
      await processSale?.(saleId)
    } catch (failure) {
      recordError('sales.e-invoice', failure)
    }
  }
