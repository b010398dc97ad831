/*
 * Lets a screen start a push or read its state, each under its own permission.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { SyncWorker } from './sync-worker.ts'

export const centralSyncHandlers = (sync: SyncWorker): readonly Handler[] => [
  handler('sync:now', 'sales.complete', () => sync.syncNow()),
  handler('sync:status', 'sales.read', () => sync.getStatus()),
]
