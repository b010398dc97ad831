import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const suppliersChannels = defineChannels({
  suppliersList: {
    channel: 'suppliers:list',
    api: 'suppliers.list',
    request: supplierListQuerySchema,
    result: z.array(safeSupplierSummarySchema),
  },
  suppliersGet: {
    channel: 'suppliers:get',
    api: 'suppliers.get',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: supplierDetailSummarySchema,
  },
  suppliersCreate: {
    channel: 'suppliers:create',
    api: 'suppliers.create',
    request: createSupplierInputSchema,
    result: safeSupplierSummarySchema,
  },
  suppliersUpdate: {
    channel: 'suppliers:update',
    api: 'suppliers.update',
    request: updateSupplierInputSchema,
    result: safeSupplierSummarySchema,
  },
  suppliersDisable: {
    channel: 'suppliers:disable',
    api: 'suppliers.disable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSupplierSummarySchema,
  },
  suppliersEnable: {
    channel: 'suppliers:enable',
    api: 'suppliers.enable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSupplierSummarySchema,
  },
  suppliersRecordPayment: {
    channel: 'suppliers:record-payment',
    api: 'suppliers.recordPayment',
    request: recordSupplierPaymentInputSchema,
    result: safeSupplierSummarySchema,
  },
  suppliersPurchaseHistory: {
    channel: 'suppliers:purchase-history',
    api: 'suppliers.purchaseHistory',
    request: supplierPurchaseHistoryQuerySchema,
    result: supplierPurchaseHistoryResultSchema,
  },
  suppliersStatement: {
    channel: 'suppliers:statement',
    api: 'suppliers.statement',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: supplierStatementSummarySchema,
  },
  suppliersReport: {
    channel: 'suppliers:report',
    api: 'suppliers.report',
    result: supplierReportSummarySchema,
  },
})
