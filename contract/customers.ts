import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const customersChannels = defineChannels({
  customersList: {
    channel: 'customers:list',
    api: 'customers.list',
    request: customerListQuerySchema,
    result: z.array(safeCustomerSummarySchema),
  },
  customersGet: {
    channel: 'customers:get',
    api: 'customers.get',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: customerDetailSummarySchema,
  },
  customersCreate: {
    channel: 'customers:create',
    api: 'customers.create',
    request: createCustomerInputSchema,
    result: safeCustomerSummarySchema,
  },
  customersUpdate: {
    channel: 'customers:update',
    api: 'customers.update',
    request: updateCustomerInputSchema,
    result: safeCustomerSummarySchema,
  },
  customersDisable: {
    channel: 'customers:disable',
    api: 'customers.disable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCustomerSummarySchema,
  },
  customersEnable: {
    channel: 'customers:enable',
    api: 'customers.enable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCustomerSummarySchema,
  },
  customersRecordPayment: {
    channel: 'customers:record-payment',
    api: 'customers.recordPayment',
    request: recordCustomerPaymentInputSchema,
    result: safeCustomerSummarySchema,
  },
  customersSalesHistory: {
    channel: 'customers:sales-history',
    api: 'customers.salesHistory',
    request: customerSalesHistoryQuerySchema,
    result: customerSalesHistoryResultSchema,
  },
  customersStatement: {
    channel: 'customers:statement',
    api: 'customers.statement',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: customerStatementSummarySchema,
  },
  customersReport: {
    channel: 'customers:report',
    api: 'customers.report',
    result: customerReportSummarySchema,
  },
})
