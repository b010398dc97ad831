import { join } from 'node:path'
import type { BackgroundJobs } from '../time/background-jobs.ts'
import { attempt } from './attempt.ts'
import { recordUncaughtFailures } from './crash-notices.ts'
import { type DeliveryOptions, deliveryScopeOf, destinationOf } from './delivery.ts'
import { configureDiagnosticStore, recordDiagnostic } from './diagnostic-log.ts'
import { DiagnosticStore } from './diagnostic-store.ts'
import { DiagnosticUploader, UPLOAD_INTERVAL_MS } from './diagnostic-uploader.ts'
import { startHeartbeat } from './heartbeat.ts'
import { recordError } from './record-error.ts'
import { SessionMarker } from './session-marker.ts'

export interface DiagnosticsOptions extends DeliveryOptions {
  readonly userDataFolder: string
  readonly version: string
  readonly fetch?: typeof fetch
  readonly jobs: BackgroundJobs
}

/**
 * Keeps the log on disk and sends its warnings and errors to the server. Never fails. Returns the function that
 * marks a clean end: call it before every quit and every relaunch, or the next start reports a crash.
 */
export function initializeDiagnosticsRuntime(options: DiagnosticsOptions): () => void {
  const { userDataFolder, version, jobs } = options
  const folder = join(userDataFolder, 'logs', 'diagnostics')
  let marked: SessionMarker | undefined
  recordUncaughtFailures()
  try {
    const store = new DiagnosticStore(folder, undefined, undefined, deliveryScopeOf(options))
    configureDiagnosticStore(store, version)
    const session = new SessionMarker(join(folder, 'session.json'))
    if (session.previousWasCutOff()) recordDiagnostic('warn', 'runtime.previous-session', CUT_OFF)
    session.markStart()
    marked = session
    const uploader = new DiagnosticUploader(store, () => destinationOf(options), options.fetch)
    jobs.add({
      scope: 'diagnostics',
      firstAfterMs: 0,
      everyMs: UPLOAD_INTERVAL_MS,
      run: signal => uploader.flush(signal),
    })
    startHeartbeat(jobs, store)
    recordDiagnostic('info', 'diagnostics', 'Persistent diagnostic logging initialized')
  } catch (failure) {
    recordError('diagnostics.initialize', failure)
  }
  return stopOnce(marked)
}

const CUT_OFF = 'Previous session ended without a clean shutdown (crash, forced close or power loss).'

function stopOnce(session: SessionMarker | undefined): () => void {
  let stopped = false
  return () => {
    if (stopped) return
    stopped = true
    recordDiagnostic('info', 'app', 'Application stopping')
    attempt('diagnostics', () => session?.markEnd())
  }
}
