import { defineChannels } from './channel.ts'

export const settingsChannels = defineChannels({
  authChangePassword: {
    channel: 'auth:change-password',
    api: 'settings.changePassword',
    request: changeOwnPasswordInputSchema,
    result: changePasswordResultSchema,
  },
  settingsGet: { channel: 'settings:get', api: 'settings.get', result: settingsSummarySchema },
  settingsGetBranch: {
    channel: 'settings:get-branch',
    api: 'settings.getBranch',
    result: branchProfileSummarySchema,
  },
  settingsGetZatcaConfiguration: {
    channel: 'settings:get-zatca-configuration',
    api: 'settings.getZatcaConfiguration',
    result: zatcaConfigurationSchema,
    resultCheckedBy: 'bridge',
  },
  settingsUpdateBranch: {
    channel: 'settings:update-branch',
    api: 'settings.updateBranch',
    request: updateBranchProfileInputSchema,
    result: branchProfileSummarySchema,
  },
  settingsUpdateSystem: {
    channel: 'settings:update-system',
    api: 'settings.updateSystem',
    request: updateSystemSettingsInputSchema,
    result: systemSettingsSummarySchema,
  },
  settingsUpdateInvoice: {
    channel: 'settings:update-invoice',
    api: 'settings.updateInvoice',
    request: updateInvoiceSettingsInputSchema,
    result: invoiceSettingsSummarySchema,
  },
  settingsGetTrack: { channel: 'settings:get-track', api: 'settings.getTrack', result: trackResultSchema },
  settingsSetTrack: {
    channel: 'settings:set-track',
    api: 'settings.setTrack',
    request: setTrackInputSchema,
    result: setTrackResultSchema,
  },
})
