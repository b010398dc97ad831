import { z } from 'zod'
import { defineChannels, typed } from './channel.ts'
import {
  type ZatcaArchiveExport,
  type ZatcaMonitorDetail,
  type ZatcaMonitorPage,
  zatcaArchiveRangeSchema,
  zatcaMonitorQuerySchema,
  zatcaRecordReferenceSchema,
} from './zatca-monitor.ts'

export type ZatcaAlerts = {
  readonly pending: number
  readonly oldestPendingAt: string | null
  readonly rejected: number
  readonly failed: number
  readonly certExpiresAt: string | null
}

export const zatcaChannels = defineChannels({
  zatcaStatus: { channel: 'zatca:status', api: 'zatca.status', outsideTable: true },
  zatcaCreateDevice: {
    channel: 'zatca:create-device',
    api: 'zatca.createDevice',
    outsideTable: true,
    request: z.unknown(),
  },
  zatcaGenerateCsr: {
    channel: 'zatca:generate-csr',
    api: 'zatca.generateCsr',
    outsideTable: true,
    request: z.unknown(),
  },
  zatcaStartOnboarding: {
    channel: 'zatca:start-onboarding',
    api: 'zatca.startOnboarding',
    outsideTable: true,
    request: z.unknown(),
  },
  zatcaCheckCompliance: {
    channel: 'zatca:check-compliance',
    api: 'zatca.checkCompliance',
    outsideTable: true,
    request: z.unknown(),
  },
  zatcaFinishOnboarding: {
    channel: 'zatca:finish-onboarding',
    api: 'zatca.finishOnboarding',
    outsideTable: true,
    request: z.unknown(),
  },
  zatcaOnboard: { channel: 'zatca:onboard', api: 'zatca.onboard', outsideTable: true, request: z.unknown() },
  zatcaSign: { channel: 'zatca:sign', api: 'zatca.sign', outsideTable: true, request: z.unknown() },
  zatcaSubmit: { channel: 'zatca:submit', api: 'zatca.submit', outsideTable: true, request: z.unknown() },
  zatcaTestConnection: {
    channel: 'zatca:test-connection',
    api: 'zatca.testConnection',
    outsideTable: true,
    request: z.unknown(),
  },
  zatcaInvoices: { channel: 'zatca:invoices', api: 'zatca.invoices', outsideTable: true },
  zatcaQueue: { channel: 'zatca:queue', api: 'zatca.queue', outsideTable: true },
  zatcaUnlink: { channel: 'zatca:unlink', api: 'zatca.unlink', outsideTable: true },
  zatcaAlerts: {
    channel: 'zatca:alerts',
    api: 'zatca.alerts',
    outsideTable: true,
    result: typed<ZatcaAlerts>(),
  },
  zatcaRetryNow: { channel: 'zatca:retry-now', api: 'zatca.retryNow', outsideTable: true },
  zatcaRenew: { channel: 'zatca:renew', api: 'zatca.renew', outsideTable: true, request: z.unknown() },
  zatcaExportArchive: {
    channel: 'zatca:export-archive',
    api: 'zatca.exportArchive',
    outsideTable: true,
    request: zatcaArchiveRangeSchema,
    requestCheckedBy: 'service',
    absent: {},
    absentFor: 'service',
    result: typed<ZatcaArchiveExport>(),
  },
  zatcaMonitor: {
    channel: 'zatca:monitor',
    api: 'zatca.monitor',
    outsideTable: true,
    request: zatcaMonitorQuerySchema,
    requestCheckedBy: 'service',
    absent: {},
    absentFor: 'service',
    result: typed<ZatcaMonitorPage>(),
  },
  zatcaOnboardingLog: { channel: 'zatca:onboarding-log', api: 'zatca.onboardingLog', outsideTable: true },
  zatcaMonitorDetail: {
    channel: 'zatca:monitor-detail',
    api: 'zatca.monitorDetail',
    outsideTable: true,
    request: zatcaRecordReferenceSchema,
    requestCheckedBy: 'service',
    result: typed<ZatcaMonitorDetail | null>(),
  },
  zatcaResend: { channel: 'zatca:resend', api: 'zatca.resend', outsideTable: true, request: z.unknown() },
})
