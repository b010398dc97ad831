import { defineChannels } from './channel.ts'

export const dashboardChannels = defineChannels({
  dashboardSummary: {
    channel: 'dashboard:summary',
    api: 'dashboard.summary',
    request: dashboardSummaryQuerySchema,
    absent: {},
    result: dashboardSummarySchema,
  },
})
