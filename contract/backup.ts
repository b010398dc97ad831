import { defineChannels } from './channel.ts'

export const backupChannels = defineChannels({
  backupList: { channel: 'backup:list', api: 'backup.list', result: backupListResultSchema },
  backupCreate: { channel: 'backup:create', api: 'backup.create', result: backupRecordSchema },
  backupValidate: {
    channel: 'backup:validate',
    api: 'backup.validate',
    result: backupValidationResultSchema,
    request: backupIdSchema,
  },
  backupRestore: {
    channel: 'backup:restore',
    api: 'backup.restore',
    request: restoreBackupInputSchema,
    result: restoreBackupResultSchema,
  },
  backupGetSettings: {
    channel: 'backup:get-settings',
    api: 'backup.getSettings',
    result: backupSettingsSummarySchema,
  },
  backupUpdateSettings: {
    channel: 'backup:update-settings',
    api: 'backup.updateSettings',
    request: updateBackupSettingsInputSchema,
    result: backupSettingsSummarySchema,
  },
})
