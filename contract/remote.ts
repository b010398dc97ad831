import { z } from 'zod'
import { defineChannels, typed } from './channel.ts'

export type CloudSyncStatus = {
  /** A central server is configured, and this device is registered with it. */
  readonly enabled?: boolean
  /** Events that wait, or are on their way. */
  readonly pending?: number
  readonly failed?: number
  readonly lastSyncedAt?: string | null
  readonly lastError?: string | null
}

/** What became of the events of one push, and how many wait after it. */
export type SyncRunResult = {
  readonly applied: number
  /** The server had them already. */
  readonly duplicate: number
  readonly failed: number
  readonly pending: number
}

/** The six digits that a phone exchanges for its token. */
export type PairingCode = {
  readonly code: string
  readonly createdAt: string
  readonly expiresAt: string
}

export type PosSyncStatus = {
  readonly isRunning: boolean
  readonly port: number
  /** This machine's addresses in the local network. */
  readonly ips: readonly string[]
  readonly baseUrl: string
  readonly tokenExists: boolean
  readonly demoMode: boolean
  readonly activeCode: PairingCode | null
}

export type IssuedPairingCode = PairingCode & { readonly baseUrl: string; readonly token: string }

export type PairingQr = IssuedPairingCode & {
  /** The text of the QR code. */
  readonly payload: string
  /** Its picture, a PNG. */
  readonly dataUrl: string
}

/** The codes that a phone exchanges for the name of a business. */
export type TrackCodes = { readonly retail: string; readonly cafe: string }

export type CloudWorkspaceInfo = {
  /** The move is carried out at the next start. */
  readonly pending: boolean
  readonly url: string | null
}

export const remoteChannels = defineChannels({
  posSyncStatus: {
    channel: 'pos-sync:get-status',
    api: 'posSync.getStatus',
    does: 'reads',
    browsers: 'closed',
    result: typed<PosSyncStatus>(),
  },
  posSyncGenerate: {
    channel: 'pos-sync:generate-code',
    api: 'posSync.generateCode',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<IssuedPairingCode>(),
  },
  posSyncQr: {
    channel: 'pos-sync:get-qr',
    api: 'posSync.getQr',
    does: 'reads',
    browsers: 'closed',
    result: typed<PairingQr>(),
  },
  posSyncRotate: {
    channel: 'pos-sync:rotate-token',
    api: 'posSync.rotateToken',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<{ readonly token: string }>(),
  },
  posSyncSetDemo: {
    channel: 'pos-sync:set-demo',
    api: 'posSync.setDemo',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    request: z.unknown(),
    result: typed<{ readonly demoMode: boolean }>(),
  },
  posSyncGetPosCodes: {
    channel: 'pos-sync:get-pos-codes',
    api: 'posSync.getPosCodes',
    does: 'reads',
    browsers: 'closed',
    result: typed<TrackCodes>(),
  },
  posSyncRotatePosCodes: {
    channel: 'pos-sync:rotate-pos-codes',
    api: 'posSync.rotatePosCodes',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<TrackCodes>(),
  },
  syncNow: {
    channel: 'sync:now',
    api: 'cloudSync.now',
    does: 'writes',
    browsers: 'closed',
    leavesNothingToPost: true,
    result: typed<SyncRunResult>(),
  },
  syncStatus: {
    channel: 'sync:status',
    api: 'cloudSync.status',
    does: 'reads',
    browsers: 'closed',
    isQuiet: true,
    result: typed<CloudSyncStatus>(),
  },
  cloudWorkspaceInfo: {
    channel: 'cloud-workspace:info',
    api: 'cloudWorkspace.info',
    does: 'reads',
    browsers: 'closed',
    answersToTheEnd: true,
    outsideTable: true,
    result: typed<CloudWorkspaceInfo>(),
  },
  cloudWorkspaceMigrate: {
    channel: 'cloud-workspace:migrate',
    api: 'cloudWorkspace.migrate',
    does: 'writes',
    browsers: 'closed',
    answersToTheEnd: true,
    leavesNothingToPost: true,
    outsideTable: true,
    result: typed<{ readonly started: boolean }>(),
  },
})
