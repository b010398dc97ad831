/*
 * Answers questions about the running program: database state, storage, diagnostics, version and
 * runtime facts. Each value is worked out when its handler is called, not when the list is built.
 * Only the diagnostics ask for a right, settings.read.
 */
import {
  appMetadata,
  checkDatabaseConnection,
  type DatabaseRuntime,
  dataRootOf,
  findRow,
  getDiagnostics,
  type Handler,
  handler,
  readStorageStatus,
} from '#main/runtime/index.ts'
import { resolveUpdateChannelConfig } from '#main/updates/index.ts'
import type { Application } from './application.ts'

export const runtimeHandlers = (
  { host, runMode }: Pick<Application, 'host' | 'runMode'>,
  database: DatabaseRuntime,
): readonly Handler[] => [
  handler('database:status', 'none', () => checkDatabaseConnection(database)),
  handler('database:storage', 'none', () => readStorageStatus(dataRootOf(database.filePath))),
  handler('diagnostics:get', 'settings.read', () => getDiagnostics()),
  handler('app:version', 'none', () => host.version),
  handler('app:runtime-info', 'none', () => ({
    name: 'KOLVENPOS',
    version: host.version,
    environment: runMode,
    isPackaged: host.installed,
    schemaVersion: schemaVersionOf(database),
    updateChannel: resolveUpdateChannelConfig(),
  })),
]

/**
 * Null if no 'system' row is found or it holds no version.
 */
const schemaVersionOf = ({ client }: DatabaseRuntime): string | null =>
  findRow(client, appMetadata, 'system')?.schemaVersion ?? null
