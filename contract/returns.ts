import { z } from 'zod'
import { defineChannels } from './channel.ts'

export const returnsChannels = defineChannels({
  returnsSearchSales: {
    channel: 'returns:search-sales',
    api: 'returns.searchSales',
    request: returnSearchQuerySchema,
    result: z.array(returnableSaleSummarySchema),
  },
  returnsSearchPurchases: {
    channel: 'returns:search-purchases',
    api: 'returns.searchPurchases',
    request: returnSearchQuerySchema,
    result: z.array(returnablePurchaseSummarySchema),
  },
  returnsList: {
    channel: 'returns:list',
    api: 'returns.list',
    request: returnListQuerySchema,
    result: returnListResultSchema,
  },
  returnsReport: { channel: 'returns:report', api: 'returns.report', result: returnReportSummarySchema },
})
