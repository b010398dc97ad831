import { z } from 'zod'
import { defineChannels } from './channel.ts'

export const runtimeChannels = defineChannels({
  databaseStatus: { channel: 'database:status', api: 'database.status', result: databaseStatusSchema },
  databaseStorage: { channel: 'database:storage', api: 'database.storage', result: storageStatusSchema },
  diagnosticsGet: { channel: 'diagnostics:get', api: 'diagnostics.get', result: diagnosticEntryListSchema },
  appVersion: { channel: 'app:version', api: 'app.getVersion', answer: 'text' },
  appRuntimeInfo: { channel: 'app:runtime-info', api: 'app.getRuntimeInfo', result: appRuntimeInfoSchema },
  appOpenSite: {
    channel: 'app:open-site',
    api: 'support.openSite',
    request: z.string(),
    requestCheckedBy: 'service',
  },
  updatesCheck: { channel: 'updates:check', api: 'updates.check', result: updateCheckResultSchema },
  updatesGetChannel: {
    channel: 'updates:get-channel',
    api: 'updates.getChannel',
    result: updateChannelConfigSchema,
  },
  updaterGetState: { channel: 'updater:get-state', api: 'autoUpdate.getState' },
  updaterInstallNow: { channel: 'updater:install-now', api: 'autoUpdate.installNow' },
  supportExport: { channel: 'support:export', api: 'support.exportReport' },
  diagnosticsReport: {
    channel: 'diagnostics:report',
    api: 'diagnostics.report',
    outsideTable: true,
    request: z.unknown(),
  },
})
