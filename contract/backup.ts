import { z } from 'zod'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'

const backupKindSchema = z.enum(['manual', 'automatic'])
export type BackupKind = z.infer<typeof backupKindSchema>

const backupIdSchema = z.string().min(1).max(120)

const fileSize = z.int().min(0)

export const backupRecordSchema = z.object({
  id: z.string().min(1),
  fileName: z.string().min(1),
  kind: backupKindSchema,
  sizeBytes: fileSize,
  /** Null when the backup's own record is lost: then SQLite alone can tell whether the file is whole. */
  checksumSha256: z.string().length(64).nullable(),
  createdAt: isoDateTimeSchema,
  createdByUserId: recordIdSchema.nullable(),
  createdByName: z.string().nullable(),
  schemaVersion: z.string(),
  /** Where the copy lies, unless it is the application's own folder. */
  folder: z.string().min(1).optional(),
})
export type BackupRecord = z.infer<typeof backupRecordSchema>

const backupListResultSchema = z.object({ items: z.array(backupRecordSchema) })
export type BackupListResult = z.infer<typeof backupListResultSchema>

const backupValidationResultSchema = z.object({
  backupId: z.string().min(1),
  valid: z.boolean(),
  fileExists: z.boolean(),
  /** Null when there is no checksum to compare with. */
  checksumMatches: z.boolean().nullable(),
  sqliteHeaderValid: z.boolean(),
  sizeBytes: fileSize,
  message: z.string(),
})
export type BackupValidationResult = z.infer<typeof backupValidationResultSchema>

export const updateBackupSettingsInputSchema = z.object({
  autoBackupEnabled: z.boolean(),
  autoBackupIntervalHours: z.int().min(1).max(168),
  autoBackupRetainCount: z.int().min(1).max(100),
})
export type UpdateBackupSettingsInput = z.infer<typeof updateBackupSettingsInputSchema>

export const backupSettingsSummarySchema = updateBackupSettingsInputSchema.extend({
  lastAutomaticBackupAt: isoDateTimeSchema.nullable(),
})
export type BackupSettingsSummary = z.infer<typeof backupSettingsSummarySchema>

const backupSettingsResultSchema = backupSettingsSummarySchema.extend({
  /** Where the newest backup is found: among the user's documents, if it was copied there. */
  folder: z.string().min(1),
})
export type BackupSettingsResult = z.infer<typeof backupSettingsResultSchema>

/** As it was read off the last invoice that was printed, such as "INV-000530" or "530"; null if nobody knows it. */
export const lastInvoiceNumberSchema = z.string().max(60).nullable()

const restoreBackupInputSchema = z.object({
  backupId: z.string().min(1),
  confirmationPhrase: z.string().min(1),
  /** Needed when the open shop can't know which numbers were given after the backup. */
  lastInvoiceNumber: lastInvoiceNumberSchema.optional(),
})
export type RestoreBackupInput = z.infer<typeof restoreBackupInputSchema>

const restoreBackupResultSchema = z.object({
  ok: z.literal(true),
  backupId: z.string().min(1),
  requiresRestart: z.literal(true),
})
export type RestoreBackupResult = z.infer<typeof restoreBackupResultSchema>

export const backupChannels = defineChannels({
  backupList: {
    channel: 'backup:list',
    api: 'backup.list',
    does: 'reads',
    browsers: 'closed',
    result: backupListResultSchema,
  },
  backupCreate: {
    channel: 'backup:create',
    api: 'backup.create',
    does: 'writes',
    browsers: 'closed',
    result: backupRecordSchema,
  },
  backupValidate: {
    channel: 'backup:validate',
    api: 'backup.validate',
    does: 'reads',
    browsers: 'closed',
    result: backupValidationResultSchema,
    request: backupIdSchema,
  },
  backupRestore: {
    channel: 'backup:restore',
    api: 'backup.restore',
    does: 'writes',
    browsers: 'closed',
    request: restoreBackupInputSchema,
    result: restoreBackupResultSchema,
  },
  backupGetSettings: {
    channel: 'backup:get-settings',
    api: 'backup.getSettings',
    does: 'reads',
    browsers: 'closed',
    result: backupSettingsResultSchema,
  },
  backupUpdateSettings: {
    channel: 'backup:update-settings',
    api: 'backup.updateSettings',
    does: 'writes',
    browsers: 'closed',
    request: updateBackupSettingsInputSchema,
    result: backupSettingsSummarySchema,
  },
})
