import { defineChannels } from './channel.ts'

export const tableExportChannels = defineChannels({
  exportTable: { channel: 'export:table', api: 'exports.table', request: tableExportInputSchema },
})
