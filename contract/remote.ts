import { z } from 'zod'
import { defineChannels, typed } from './channel.ts'

export type CloudSyncStatus = {
  readonly enabled?: boolean
  readonly pending?: number
  readonly failed?: number
  readonly lastSyncedAt?: string | null
  readonly lastError?: string | null
}

export const remoteChannels = defineChannels({
  posSyncStatus: { channel: 'pos-sync:get-status', api: 'posSync.getStatus' },
  posSyncGenerate: { channel: 'pos-sync:generate-code', api: 'posSync.generateCode' },
  posSyncQr: { channel: 'pos-sync:get-qr', api: 'posSync.getQr' },
  posSyncRotate: { channel: 'pos-sync:rotate-token', api: 'posSync.rotateToken' },
  posSyncSetDemo: { channel: 'pos-sync:set-demo', api: 'posSync.setDemo', request: z.unknown() },
  posSyncGetPosCodes: { channel: 'pos-sync:get-pos-codes', api: 'posSync.getPosCodes' },
  posSyncRotatePosCodes: { channel: 'pos-sync:rotate-pos-codes', api: 'posSync.rotatePosCodes' },
  syncNow: { channel: 'sync:now', api: 'cloudSync.now' },
  syncStatus: { channel: 'sync:status', api: 'cloudSync.status', result: typed<CloudSyncStatus>() },
  cloudWorkspaceInfo: { channel: 'cloud-workspace:info', api: 'cloudWorkspace.info', outsideTable: true },
  cloudWorkspaceMigrate: {
    channel: 'cloud-workspace:migrate',
    api: 'cloudWorkspace.migrate',
    outsideTable: true,
  },
})
