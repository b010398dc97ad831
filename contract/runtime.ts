/*
 * Describes what the running program reports about itself: database, storage, diagnostics,
 * updates, support and trouble with its secret key. Each schema checks data at run time and also
 * yields the type its callers use, so changing a schema changes both. The channel table at the end
 * ties them to their names, and says whether a call reads or writes and how far browsers may use
 * it. Most entries are closed to browsers. Updates appear in two independent shapes: the result of
 * comparing versions, and the progress of a download.
 */
import { z } from 'zod'
import { isoDateTimeSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'

/** The screens show "checking" until the first answer; the service never gives it. */
const databaseHealthSchema = z.enum(['checking', 'connected', 'unavailable'])

/**
 * filePath may be left out, but neither null nor an empty text passes; message is needed in every
 * state, also when connected.
 */
export const databaseStatusSchema = z.object({
  state: databaseHealthSchema,
  database: z.literal('sqlite'),
  pathLabel: z.string().min(1),
  filePath: z.string().min(1).optional(),
  checkedAt: isoDateTimeSchema,
  message: z.string().min(1),
})
export type DatabaseStatus = z.infer<typeof databaseStatusSchema>

/**
 * Zero and fractions pass; negative numbers, NaN and Infinity don't.
 */
const byteCount = z.number().min(0)

/**
 * Free and total space may be null, which keeps "not known" apart from 0 bytes free. The level
 * comes ready-made with the answer, so no thresholds are to be found here.
 */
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

/**
 * Only the time, level, scope and message are required, so an entry without session, request or
 * outcome is still valid. Of the rest, only actorId may be null; the others must be left out when
 * there is nothing to say.
 */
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

/**
 * A single malformed entry fails the whole list, not just itself.
 */
export const diagnosticEntryListSchema = z.array(diagnosticEntrySchema)

/**
 * The two settings aren't tied together: autoCheckEnabled may be true while manifestUrl is null,
 * so code that checks has to look at both.
 */
const updateChannelConfigSchema = z.object({
  channel: z.string().min(1),
  manifestUrl: z.url().nullable(),
  autoCheckEnabled: z.boolean(),
})
export type UpdateChannelConfig = z.infer<typeof updateChannelConfigSchema>

/**
 * Stricter than the manifest in one respect: there "mandatory" may be missing, here it must be
 * true or false, so whoever builds this result has to settle it. Notes and download URL must be
 * present too, as null if there are none.
 */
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

/**
 * percent must be whole: 42 passes, while 42.5 or 101 fails, so progress has to be rounded and
 * kept within 0 to 100 before it is sent. It is null when there is no progress to show.
 */
const updateStateSchema = z.object({
  status: z.enum(['idle', 'checking', 'downloading', 'ready', 'error']),
  version: z.string().nullable(),
  percent: z.int().min(0).max(100).nullable(),
  checkedAt: isoDateTimeSchema.nullable(),
})
export type UpdateState = z.infer<typeof updateStateSchema>

/**
 * The report's path is required even if mailOpened is false, so a mail program that didn't open
 * still leaves a file to point to.
 */
const supportExportSchema = z.object({
  filePath: z.string().min(1),
  email: z.string(),
  mailOpened: z.boolean(),
})
export type SupportExport = z.infer<typeof supportExportSchema>

/** An unknown name is parsed as null: it opens no page and is no error. */
const siteNameSchema = z.enum(['contact', 'privacy', 'download']).nullable().catch(null)

/**
 * Shared by opening a site and installing an update; it carries no reason when ok is false.
 */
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

/** What was connected with secrets, and has to be connected anew when their key is lost. */
const lostConnectionSchema = z.enum(['eInvoicing', 'ordering', 'phones', 'centralServer'])
export type LostConnection = z.infer<typeof lostConnectionSchema>

/**
 * The channel answers null instead of this object when there is no trouble. An empty list of
 * connections is valid: the key can be in trouble with nothing to connect anew.
 */
const secretKeyTroubleSchema = z.object({
  /** For whoever gives support: the file of the key, and what the system said. */
  reason: z.string(),
  /** A restart hasn't helped either, so a new key may be made. */
  isLasting: z.boolean(),
  connections: z.array(lostConnectionSchema),
})
export type SecretKeyTrouble = z.infer<typeof secretKeyTroubleSchema>

/**
 * Keys without a request take no input. For app:open-site, a name such as "pricing" parses to null
 * instead of failing, and the service does that check. diagnostics:report accepts any value as its
 * request, so its handler can't rely on a shape. secret-key:renew answers nothing; whether trouble
 * remains has to be asked through secretKey.findTrouble.
 */
export const runtimeChannels = defineChannels({
  databaseStatus: {
    channel: 'database:status',
    api: 'database.status',
    does: 'reads',
    browsers: 'public',
    isQuiet: true,
    result: databaseStatusSchema,
  },
  databaseStorage: {
    channel: 'database:storage',
    api: 'database.storage',
    does: 'reads',
    browsers: 'closed',
    result: storageStatusSchema,
  },
  diagnosticsGet: {
    channel: 'diagnostics:get',
    api: 'diagnostics.get',
    does: 'reads',
    browsers: 'signed in',
    permissionFirst: true,
    isQuiet: true,
    result: diagnosticEntryListSchema,
  },
  appVersion: {
    channel: 'app:version',
    api: 'app.getVersion',
    does: 'reads',
    browsers: 'public',
    isQuiet: true,
    answer: 'text',
  },
  appRuntimeInfo: {
    channel: 'app:runtime-info',
    api: 'app.getRuntimeInfo',
    does: 'reads',
    browsers: 'closed',
    isQuiet: true,
    result: appRuntimeInfoSchema,
  },
  secretKeyTrouble: {
    channel: 'secret-key:trouble',
    api: 'secretKey.findTrouble',
    does: 'reads',
    browsers: 'closed',
    isQuiet: true,
    result: secretKeyTroubleSchema.nullable(),
  },
  secretKeyRenew: {
    channel: 'secret-key:renew',
    api: 'secretKey.renew',
    does: 'writes',
    browsers: 'closed',
    answer: 'nothing',
  },
  appOpenSite: {
    channel: 'app:open-site',
    api: 'support.openSite',
    does: 'writes',
    browsers: 'closed',
    isQuiet: true,
    request: siteNameSchema,
    requestCheckedBy: 'service',
    result: outcomeSchema,
  },
  updatesCheck: {
    channel: 'updates:check',
    api: 'updates.check',
    does: 'reads',
    browsers: 'closed',
    result: updateCheckResultSchema,
  },
  updatesGetChannel: {
    channel: 'updates:get-channel',
    api: 'updates.getChannel',
    does: 'reads',
    browsers: 'closed',
    result: updateChannelConfigSchema,
  },
  updaterGetState: {
    channel: 'updater:get-state',
    api: 'autoUpdate.getState',
    does: 'reads',
    browsers: 'closed',
    isQuiet: true,
    result: updateStateSchema,
  },
  updaterInstallNow: {
    channel: 'updater:install-now',
    api: 'autoUpdate.installNow',
    does: 'writes',
    browsers: 'closed',
    result: outcomeSchema,
  },
  supportExport: {
    channel: 'support:export',
    api: 'support.exportReport',
    does: 'writes',
    browsers: 'closed',
    result: supportExportSchema,
  },
  diagnosticsReport: {
    channel: 'diagnostics:report',
    api: 'diagnostics.report',
    does: 'writes',
    browsers: 'public',
    answersToTheEnd: true,
    mayRepeat: true,
    isQuiet: true,
    outsideTable: true,
    request: z.unknown(),
    result: typed<{ ok: boolean }>(),
  },
})
