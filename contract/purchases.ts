import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const purchasesChannels = defineChannels({
  purchasesList: {
    channel: 'purchases:list',
    api: 'purchases.list',
    request: purchaseListQuerySchema,
    result: purchaseListResultSchema,
  },
  purchasesGet: {
    channel: 'purchases:get',
    api: 'purchases.get',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safePurchaseSummarySchema,
  },
  purchasesComplete: {
    channel: 'purchases:complete',
    api: 'purchases.complete',
    request: completePurchaseInputSchema,
    result: purchaseCompleteResultSchema,
  },
  purchasesReturn: {
    channel: 'purchases:return',
    api: 'purchases.createReturn',
    request: createPurchaseReturnInputSchema,
    result: safePurchaseSummarySchema,
  },
  purchasesRecordPayment: {
    channel: 'purchases:record-payment',
    api: 'purchases.recordPayment',
    request: recordSupplierPaymentInputSchema,
    result: safeSupplierSummarySchema,
  },
  purchasesReport: {
    channel: 'purchases:report',
    api: 'purchases.report',
    result: purchaseReportSummarySchema,
  },
  purchasesPreview: {
    channel: 'purchases:preview',
    api: 'purchases.preview',
    request: purchasePreviewInputSchema,
    result: purchasePreviewResultSchema,
  },
  purchasesPrint: {
    channel: 'purchases:print',
    api: 'purchases.print',
    request: purchasePrintInputSchema,
    result: purchasePrintResultSchema,
  },
  purchasesExportData: {
    channel: 'purchases:export-data',
    api: 'purchases.exportData',
    request: procurementReportQuerySchema,
    result: tableExportInputSchema.omit({ format: true }),
    resultCheckedBy: 'bridge',
  },
  purchasesAttachment: {
    channel: 'purchases:attachment',
    api: 'purchases.attachment',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: procurementAttachmentInputSchema,
    resultCheckedBy: 'bridge',
  },
})
