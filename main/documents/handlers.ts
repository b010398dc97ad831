/*
 * Connects the `printing:` channels to the configuration, printing, print runner and invoice
 * services. Each entry pairs a channel with the permission it names and a function that passes the
 * input on. The export of many invoices takes two steps: the sales service first turns the query
 * into sale ids, and the printing service then makes one PDF of them.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { SalesServices } from '#main/sales/index.ts'
import type { DocumentsServices } from './services.ts'

/**
 * `PrintingService` checks no permission itself, so the one named here matters. It does need the
 * user wherever it writes an audit record.
 */
export const documentsHandlers = (
  { configuration, printing, runner }: DocumentsServices,
  { invoices }: SalesServices,
): readonly Handler[] => [
  handler('printing:get-config', 'printing.read', () => configuration.getConfig()),
  handler('printing:update-company', 'printing.manage', (input, user) =>
    configuration.updateCompany(input, user),
  ),
  // no permission: the register asks, whoever is at it
  handler('printing:lacks-vat-number', 'any user', () => configuration.lacksVatNumber()),
  handler('printing:update-settings', 'printing.manage', (input, user) =>
    configuration.updateSettings(input, user),
  ),
  handler('printing:list-printers', 'printing.read', () => runner.listSystemPrinters()),
  handler('printing:preview-receipt', 'printing.read', input => printing.previewReceipt(input)),
  handler('printing:print-receipt', 'printing.print', (input, user) => printing.printReceipt(input, user)),
  handler('printing:test-print', 'printing.print', (input, user) => printing.testPrint(input, user)),
  handler('printing:export-invoice-pdf', 'printing.print', (input, user) =>
    printing.exportInvoicePdf(input, user),
  ),
  handler('printing:export-invoices-pdf', ['sales.read', 'printing.print'], async (query, user) =>
    printing.exportInvoicesPdf(await invoices.listInvoiceExportIds(query), user),
  ),
  handler('printing:export-preview-pdf', 'printing.print', (input, user) =>
    printing.exportPreviewPdf(input, user),
  ),
]
