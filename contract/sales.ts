import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const salesChannels = defineChannels({
  salesGet: {
    channel: 'sales:get',
    api: 'sales.get',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSaleSummarySchema,
  },
  salesListSuspended: {
    channel: 'sales:list-suspended',
    api: 'sales.listSuspended',
    result: z.array(suspendedSaleSummarySchema),
  },
  salesListInvoices: {
    channel: 'sales:list-invoices',
    api: 'sales.listInvoices',
    request: saleInvoiceListQuerySchema,
    result: saleInvoiceListResultSchema,
  },
  salesExportInvoices: {
    channel: 'sales:export-invoices',
    api: 'sales.exportInvoices',
    request: saleInvoiceListQuerySchema,
    result: saleInvoiceExportResultSchema,
  },
  salesComplete: {
    channel: 'sales:complete',
    api: 'sales.complete',
    request: completeSaleInputSchema,
    result: saleCompleteResultSchema,
  },
  salesCancel: {
    channel: 'sales:cancel',
    api: 'sales.cancel',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSaleSummarySchema,
  },
  salesCreateReturn: {
    channel: 'sales:create-return',
    api: 'sales.createReturn',
    request: createSaleReturnInputSchema,
    result: safeSaleSummarySchema,
  },
  salesCreateDebitNote: {
    channel: 'sales:create-debit-note',
    api: 'sales.createDebitNote',
    request: createDebitNoteInputSchema,
    result: safeSaleSummarySchema,
  },
})
