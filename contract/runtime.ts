import { z } from 'zod'
import { isoDateTimeSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'

/** The screens show "checking" until the first answer; the service never gives it. */
const databaseHealthSchema = z.enum(['checking', 'connected', 'unavailable'])

export const databaseStatusSchema = z.object({
  state: databaseHealthSchema,
  database: z.literal('sqlite'),
  pathLabel: z.string().min(1),
  filePath: z.string().min(1).optional(),
  checkedAt: isoDateTimeSchema,
  message: z.string().min(1),
})
export type DatabaseStatus = z.infer<typeof databaseStatusSchema>

const byteCount = z.number().min(0)

const storageStatusSchema = z.object({
  dataBytes: byteCount,
  freeBytes: byteCount.nullable(),
  totalBytes: byteCount.nullable(),
  level: z.enum(['ok', 'low', 'critical']),
  checkedAt: isoDateTimeSchema,
})
export type StorageStatus = z.infer<typeof storageStatusSchema>

const diagnosticLevelSchema = z.enum(['info', 'warn', 'error'])
export type DiagnosticLevel = z.infer<typeof diagnosticLevelSchema>

const diagnosticEntrySchema = z.object({
  timestamp: isoDateTimeSchema,
  level: diagnosticLevelSchema,
  scope: z.string().min(1),
  message: z.string().min(1),
  eventId: z.string().optional(),
  sessionId: z.string().optional(),
  requestId: z.string().optional(),
  actorId: z.string().nullish(),
  operation: z.string().optional(),
  durationMs: z.number().min(0).optional(),
  outcome: z.enum(['started', 'ok', 'failed']).optional(),
  version: z.string().optional(),
  platform: z.string().optional(),
  source: z.enum(['desktop', 'cloud', 'renderer']).optional(),
  stack: z.string().optional(),
  errorCode: z.string().optional(),
})
export type DiagnosticEntry = z.infer<typeof diagnosticEntrySchema>

export const diagnosticEntryListSchema = z.array(diagnosticEntrySchema)

const updateChannelConfigSchema = z.object({
  channel: z.string().min(1),
  manifestUrl: z.url().nullable(),
  autoCheckEnabled: z.boolean(),
})
export type UpdateChannelConfig = z.infer<typeof updateChannelConfigSchema>

const updateCheckResultSchema = z.object({
  status: z.enum(['idle', 'up-to-date', 'update-available', 'unavailable']),
  currentVersion: z.string(),
  latestVersion: z.string().nullable(),
  releaseNotes: z.string().nullable(),
  downloadUrl: z.string().nullable(),
  mandatory: z.boolean(),
  checkedAt: isoDateTimeSchema,
  message: z.string(),
})
export type UpdateCheckResult = z.infer<typeof updateCheckResultSchema>

/** The file at the update manifest's URL. No channel carries it. */
export const updateManifestSchema = z.object({
  version: z.string().min(1),
  releaseDate: isoDateTimeSchema,
  downloadUrl: z.url(),
  releaseNotes: z.string().nullish(),
  mandatory: z.boolean().optional(),
})
export type UpdateManifest = z.infer<typeof updateManifestSchema>

const updateStateSchema = z.object({
  status: z.enum(['idle', 'checking', 'downloading', 'ready', 'error']),
  version: z.string().nullable(),
  percent: z.int().min(0).max(100).nullable(),
  checkedAt: isoDateTimeSchema.nullable(),
})
export type UpdateState = z.infer<typeof updateStateSchema>

const supportExportSchema = z.object({
  filePath: z.string().min(1),
  email: z.string(),
  mailOpened: z.boolean(),
})
export type SupportExport = z.infer<typeof supportExportSchema>

/** An unknown name is parsed as null: it opens no page and is no error. */
const siteNameSchema = z.enum(['contact', 'privacy', 'download']).nullable().catch(null)

const outcomeSchema = z.object({ ok: z.boolean() })

const appRuntimeInfoSchema = z.object({
  name: z.string(),
  version: z.string(),
  environment: z.enum(['development', 'test', 'production']),
  isPackaged: z.boolean(),
  schemaVersion: z.string().nullable(),
  updateChannel: updateChannelConfigSchema,
})
export type AppRuntimeInfo = z.infer<typeof appRuntimeInfoSchema>

export const runtimeChannels = defineChannels({
  databaseStatus: { channel: 'database:status', api: 'database.status', result: databaseStatusSchema },
  databaseStorage: { channel: 'database:storage', api: 'database.storage', result: storageStatusSchema },
  diagnosticsGet: { channel: 'diagnostics:get', api: 'diagnostics.get', result: diagnosticEntryListSchema },
  appVersion: { channel: 'app:version', api: 'app.getVersion', answer: 'text' },
  appRuntimeInfo: { channel: 'app:runtime-info', api: 'app.getRuntimeInfo', result: appRuntimeInfoSchema },
  appOpenSite: {
    channel: 'app:open-site',
    api: 'support.openSite',
    request: siteNameSchema,
    requestCheckedBy: 'service',
    result: outcomeSchema,
  },
  updatesCheck: { channel: 'updates:check', api: 'updates.check', result: updateCheckResultSchema },
  updatesGetChannel: {
    channel: 'updates:get-channel',
    api: 'updates.getChannel',
    result: updateChannelConfigSchema,
  },
  updaterGetState: { channel: 'updater:get-state', api: 'autoUpdate.getState', result: updateStateSchema },
  updaterInstallNow: { channel: 'updater:install-now', api: 'autoUpdate.installNow', result: outcomeSchema },
  supportExport: { channel: 'support:export', api: 'support.exportReport', result: supportExportSchema },
  diagnosticsReport: {
    channel: 'diagnostics:report',
    api: 'diagnostics.report',
    outsideTable: true,
    request: z.unknown(),
    result: typed<{ ok: boolean }>(),
  },
})
