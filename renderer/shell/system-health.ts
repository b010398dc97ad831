/*
 * Gathers database status, application version and, on request, diagnostics into one snapshot for
 * the screens. The hook starts from a "checking" snapshot, loads a real one on mount and replaces
 * it whole on each refresh. Failures end up inside the snapshot, so callers have no error to
 * catch.
 */
import { useCallback, useEffect, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { DatabaseStatus, DiagnosticEntry } from '#contract/runtime.ts'

interface SystemHealthSnapshot {
  readonly database: DatabaseStatus
  readonly diagnostics: readonly DiagnosticEntry[]
  readonly version: string
}

export interface SystemHealth extends SystemHealthSnapshot {
  readonly isRefreshing: boolean
  readonly refresh: () => void
}

/**
 * Stands in until the first load ends, and again after a failed one.
 */
const UNKNOWN_VERSION = '0.1.0'

/**
 * The base of both the initial and the failed snapshot. `checkedAt` is the epoch because no check
 * has taken place.
 */
const bridgeUnavailableStatus: DatabaseStatus = {
  state: 'unavailable',
  database: 'sqlite',
  pathLabel: 'desktop bridge unavailable',
  checkedAt: '1970-01-01T00:00:00.000Z',
  message: 'The screens reach the local database only inside the desktop application.',
}

const INITIAL: SystemHealthSnapshot = {
  database: { ...bridgeUnavailableStatus, state: 'checking', message: 'Checking secure database bridge' },
  diagnostics: [],
  version: UNKNOWN_VERSION,
}

/** Never rejects: a failed request is reported as an unavailable database. */
async function loadSystemHealthSnapshot(includeDiagnostics: boolean): Promise<SystemHealthSnapshot> {
  try {
    // Both answers are required: if either request rejects, the whole snapshot becomes the
    // unavailable one.
    const [database, version] = await Promise.all([ipcClient.getDatabaseStatus(), ipcClient.getAppVersion()])
    // Diagnostics are an extra: if they fail, the list is empty and the database status and
    // version are kept.
    const diagnostics = includeDiagnostics ? await ipcClient.getDiagnostics().catch(() => []) : []
    return { database, diagnostics, version }
  } catch (failure) {
    // Anything thrown that isn't an `Error`, or one with an empty message, gets the standard text.
    const message = (failure instanceof Error && failure.message) || bridgeUnavailableStatus.message
    return {
      database: { ...bridgeUnavailableStatus, message },
      diagnostics: [],
      version: UNKNOWN_VERSION,
    }
  }
}

/** Database status, version and diagnostics, loaded on mount and on `refresh`. */
export function useSystemHealth(includeDiagnostics: boolean): SystemHealth {
  const [snapshot, setSnapshot] = useState(INITIAL)
  const [isRefreshing, setRefreshing] = useState(false)
  const refresh = useCallback(async () => {
    // The previous snapshot stays in place while the new one loads. No `finally` is needed to
    // clear the flag, since the load never rejects.
    setRefreshing(true)
    setSnapshot(await loadSystemHealthSnapshot(includeDiagnostics))
    setRefreshing(false)
  }, [includeDiagnostics])
  // `void` keeps the promise from being returned to React, which expects a cleanup function or
  // nothing. A change of `includeDiagnostics` makes a new `refresh` and so loads again.
  useEffect(() => void refresh(), [refresh])
  return { ...snapshot, isRefreshing, refresh }
}
