import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const cashChannels = defineChannels({
  cashStatus: { channel: 'cash:status', api: 'cash.status', result: cashStatusSummarySchema },
  cashOpen: {
    channel: 'cash:open',
    api: 'cash.open',
    request: openCashSessionInputSchema,
    result: safeCashSessionSummarySchema,
  },
  cashTransact: {
    channel: 'cash:transact',
    api: 'cash.transact',
    request: recordCashTransactionInputSchema,
    result: safeCashSessionSummarySchema,
  },
  cashClose: {
    channel: 'cash:close',
    api: 'cash.close',
    request: closeCashSessionInputSchema,
    result: safeCashSessionSummarySchema,
  },
  cashGet: {
    channel: 'cash:get',
    api: 'cash.get',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeCashSessionSummarySchema,
  },
  cashList: {
    channel: 'cash:list',
    api: 'cash.list',
    request: cashSessionListQuerySchema,
    result: cashSessionListResultSchema,
  },
  cashReport: { channel: 'cash:report', api: 'cash.report', result: cashReportSummarySchema },
})
