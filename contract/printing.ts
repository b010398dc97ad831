import { z } from 'zod'
import { defineChannels } from './channel.ts'

export const printingChannels = defineChannels({
  printingListPrinters: {
    channel: 'printing:list-printers',
    api: 'printing.listPrinters',
    result: z.array(printerSummarySchema),
  },
  printingGetConfig: {
    channel: 'printing:get-config',
    api: 'printing.getConfig',
    result: printingConfigSchema,
  },
  printingUpdateCompany: {
    channel: 'printing:update-company',
    api: 'printing.updateCompany',
    request: updateCompanyProfileInputSchema,
    result: companyProfileSummarySchema,
  },
  printingUpdateSettings: {
    channel: 'printing:update-settings',
    api: 'printing.updateSettings',
    request: updatePrintSettingsInputSchema,
    result: printSettingsSummarySchema,
  },
  printingPreviewReceipt: {
    channel: 'printing:preview-receipt',
    api: 'printing.previewReceipt',
    request: receiptPreviewInputSchema,
    result: receiptPreviewResultSchema,
  },
  printingPrintReceipt: {
    channel: 'printing:print-receipt',
    api: 'printing.printReceipt',
    request: printReceiptInputSchema,
    result: printReceiptResultSchema,
  },
  printingExportInvoicePdf: {
    channel: 'printing:export-invoice-pdf',
    api: 'printing.exportInvoicePdf',
    request: exportInvoicePdfInputSchema,
    result: exportInvoicePdfResultSchema,
  },
  printingExportInvoicesPdf: {
    channel: 'printing:export-invoices-pdf',
    api: 'printing.exportInvoicesPdf',
    request: saleInvoiceListQuerySchema,
    result: exportInvoicePdfResultSchema,
  },
  printingExportPreviewPdf: {
    channel: 'printing:export-preview-pdf',
    api: 'printing.exportPreviewPdf',
    request: exportPreviewPdfInputSchema,
    result: exportInvoicePdfResultSchema,
  },
  printingTestPrint: {
    channel: 'printing:test-print',
    api: 'printing.testPrint',
    request: testPrintInputSchema,
    absent: {},
    answer: 'ok',
  },
})
