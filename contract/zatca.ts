/*
 * Defines the typed contract between callers and the service for the invoicing channels, as one
 * table handed to defineChannels. An entry ties a channel name and an API path to its access
 * flags, to the type of its result and, where it takes input, to the schema for that input. The
 * schemas and most of the types come from the neighbouring contract modules, and only the shapes
 * that belong to no single one of them are built here. Flags that the entries have in common are
 * spread in from two constants, so a change to either constant reaches many channels at once. No
 * request is carried out here.
 */
import type { z } from 'zod'
import { defineChannels, typed } from './channel.ts'
import {
  type ZatcaSignedInvoice,
  type ZatcaSubmission,
  type ZatcaValidationResults,
  zatcaInvoiceInputSchema,
} from './zatca-invoice.ts'
import {
  type ZatcaArchiveExport,
  type ZatcaMonitorDetail,
  type ZatcaMonitorPage,
  zatcaArchiveRangeSchema,
  zatcaMonitorQuerySchema,
  zatcaRecordReferenceSchema,
} from './zatca-monitor.ts'
import {
  type ZatcaCreatedDevice,
  type ZatcaJournalEntry,
  type ZatcaStepResult,
  zatcaDeviceFormSchema,
  zatcaDeviceReferenceSchema,
  zatcaOtpInputSchema,
} from './zatca-onboarding.ts'
import type {
  ZatcaInvoiceRow,
  ZatcaKeyProblem,
  ZatcaProcessingOutcome,
  ZatcaQueueRow,
  ZatcaRetryRound,
  ZatcaStatus,
} from './zatca-status.ts'

/**
 * The result of the zatcaAlerts channel: counts and dates to warn about, without the rows behind
 * them. Those come from channels such as zatcaQueue and zatcaInvoices.
 */
export type ZatcaAlerts = {
  readonly pending: number
  /**
   * Dates cross the channel as text, so a reader has to parse this before it can reckon with it,
   * and has to handle null first.
   */
  readonly oldestPendingAt: string | null
  readonly rejected: number
  readonly failed: number
  readonly certExpiresAt: string | null
  /** Of the device that must sign. */
  readonly keyProblem: ZatcaKeyProblem | null
  /** The keys of a device are here, and the shop came back from a backup that doesn't know it. */
  readonly deviceForgotten: boolean
}

/**
 * A failure that comes back as an ordinary answer, so a caller has to look at success and can't
 * rely on a rejected call. It stands apart from ZatcaResult because zatcaTestConnection also uses
 * it, with a success that carries no data.
 */
type ZatcaFailure = { readonly success: false; readonly error: string }
/**
 * The literal true or false in success tells the two shapes apart: TypeScript lets a caller read
 * data only after checking that success is true, and error only after checking that it is false.
 */
type ZatcaResult<Data> = { readonly success: true; readonly data: Data } | ZatcaFailure

/**
 * Adds the invoice as one nested field, while the fields of the device reference stay at the top
 * level. Compliance check, signing and submission share this schema, so a change to it changes the
 * input of all three.
 */
const deviceAndInvoiceSchema = zatcaDeviceReferenceSchema.extend({ invoice: zatcaInvoiceInputSchema })
/**
 * Derived from the schema, so the type can't drift from what is checked at run time.
 */
export type ZatcaDeviceAndInvoice = z.infer<typeof deviceAndInvoiceSchema>

/**
 * The flags that the entries have in common. Without "as const", requestCheckedBy would widen from
 * the literal 'service' to string, and the flags from true to boolean.
 */
const shared = { outsideTable: true, requestCheckedBy: 'service', permissionFirst: true } as const
/**
 * For the channels that answer with a ZatcaStepResult. It brings the result along, which is why
 * the entries that spread it name none themselves.
 */
const step = { ...shared, result: typed<ZatcaStepResult>() }

/**
 * The order inside an entry matters, because a later key replaces an earlier one.
 * zatcaCreateDevice names requestCheckedBy after the spread, so 'handler' wins over the shared
 * 'service'; placed above the spread, it would be lost. Entries that write also set
 * leavesNothingToPost, and those that read leave it out.
 */
export const zatcaChannels = defineChannels({
  zatcaStatus: {
    channel: 'zatca:status',
    api: 'zatca.status',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    result: typed<ZatcaStatus>(),
  },
  zatcaCreateDevice: {
    channel: 'zatca:create-device',
    api: 'zatca.createDevice',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    request: zatcaDeviceFormSchema,
    requestCheckedBy: 'handler',
    result: typed<ZatcaCreatedDevice>(),
  },
  zatcaGenerateCsr: {
    channel: 'zatca:generate-csr',
    api: 'zatca.generateCsr',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    request: zatcaDeviceReferenceSchema,
    result: typed<{ readonly csr: string }>(),
  },
  zatcaStartOnboarding: {
    channel: 'zatca:start-onboarding',
    api: 'zatca.startOnboarding',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...step,
    request: zatcaOtpInputSchema,
  },
  zatcaCheckCompliance: {
    channel: 'zatca:check-compliance',
    api: 'zatca.checkCompliance',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    request: deviceAndInvoiceSchema,
    result: typed<ZatcaResult<ZatcaValidationResults>>(),
  },
  zatcaFinishOnboarding: {
    channel: 'zatca:finish-onboarding',
    api: 'zatca.finishOnboarding',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...step,
    request: zatcaDeviceReferenceSchema,
  },
  zatcaOnboard: {
    channel: 'zatca:onboard',
    api: 'zatca.onboard',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...step,
    request: zatcaOtpInputSchema,
  },
  zatcaSign: {
    channel: 'zatca:sign',
    api: 'zatca.sign',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    request: deviceAndInvoiceSchema,
    result: typed<ZatcaResult<ZatcaSignedInvoice>>(),
  },
  zatcaSubmit: {
    channel: 'zatca:submit',
    api: 'zatca.submit',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    request: deviceAndInvoiceSchema,
    result: typed<ZatcaResult<ZatcaSubmission>>(),
  },
  zatcaTestConnection: {
    channel: 'zatca:test-connection',
    api: 'zatca.testConnection',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    request: zatcaDeviceReferenceSchema,
    result: typed<{ readonly success: true } | ZatcaFailure>(),
  },
  zatcaInvoices: {
    channel: 'zatca:invoices',
    api: 'zatca.invoices',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    result: typed<ZatcaInvoiceRow[]>(),
  },
  zatcaQueue: {
    channel: 'zatca:queue',
    api: 'zatca.queue',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    result: typed<ZatcaQueueRow[]>(),
  },
  zatcaUnlink: {
    channel: 'zatca:unlink',
    api: 'zatca.unlink',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    result: typed<{ readonly devices: number }>(),
  },
  zatcaAlerts: {
    channel: 'zatca:alerts',
    api: 'zatca.alerts',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    result: typed<ZatcaAlerts>(),
  },
  zatcaRetryNow: {
    channel: 'zatca:retry-now',
    api: 'zatca.retryNow',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    result: typed<ZatcaRetryRound>(),
  },
  zatcaRenew: {
    channel: 'zatca:renew',
    api: 'zatca.renew',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...step,
    request: zatcaOtpInputSchema,
  },
  zatcaExportArchive: {
    channel: 'zatca:export-archive',
    api: 'zatca.exportArchive',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    ...shared,
    request: zatcaArchiveRangeSchema,
    absent: {},
    absentFor: 'service',
    result: typed<ZatcaArchiveExport>(),
  },
  zatcaMonitor: {
    channel: 'zatca:monitor',
    api: 'zatca.monitor',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    request: zatcaMonitorQuerySchema,
    absent: {},
    absentFor: 'service',
    result: typed<ZatcaMonitorPage>(),
  },
  zatcaOnboardingLog: {
    channel: 'zatca:onboarding-log',
    api: 'zatca.onboardingLog',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    result: typed<ZatcaJournalEntry[]>(),
  },
  zatcaMonitorDetail: {
    channel: 'zatca:monitor-detail',
    api: 'zatca.monitorDetail',
    does: 'reads',
    browsers: 'signed in',
    ...shared,
    request: zatcaRecordReferenceSchema,
    result: typed<ZatcaMonitorDetail | null>(),
  },
  zatcaResend: {
    channel: 'zatca:resend',
    api: 'zatca.resend',
    does: 'writes',
    browsers: 'signed in',
    leavesNothingToPost: true,
    ...shared,
    request: zatcaRecordReferenceSchema,
    result: typed<ZatcaProcessingOutcome>(),
  },
})
