/*
 * Ties three invoice requests to the methods of one `InvoiceService`; the e-invoice states need
 * `zatca.view`, the list and the export `sales.read`.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { InvoiceService } from './invoice-service.ts'

export const invoiceHandlers = (invoices: InvoiceService): readonly Handler[] => [
  handler('sales:list-invoices', 'sales.read', query => invoices.listInvoices(query)),
  handler('sales:e-invoice-states', 'zatca.view', saleIds => invoices.eInvoiceStates(saleIds)),
  handler('sales:export-invoices', 'sales.read', query => invoices.exportInvoices(query)),
]
