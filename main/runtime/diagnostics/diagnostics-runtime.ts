import { join } from 'node:path'
import { recordUncaughtFailures } from './crash-notices.ts'
import { type DeliveryOptions, deliveryScopeOf, destinationOf } from './delivery.ts'
import { configureDiagnosticStore, recordDiagnostic } from './diagnostic-log.ts'
import { DiagnosticStore } from './diagnostic-store.ts'
import { DiagnosticUploader } from './diagnostic-uploader.ts'
import { startHeartbeat } from './heartbeat.ts'
import { recordError } from './record-error.ts'
import { SessionMarker } from './session-marker.ts'

export interface DiagnosticsOptions extends DeliveryOptions {
  readonly userDataFolder: string
  readonly version: string
  readonly fetch?: typeof fetch
  readonly now?: () => number
}

/**
 * Keeps the log on disk and sends its warnings and errors to the server. Never fails. Gives what stops it:
 * to be called before every quit and every relaunch, or the next start reports a crash.
 */
export function initializeDiagnosticsRuntime(options: DiagnosticsOptions): () => void {
  const { userDataFolder, version, now = Date.now } = options
  const folder = join(userDataFolder, 'logs', 'diagnostics')
  const ends: (() => void)[] = []
  recordUncaughtFailures()
  try {
    const store = new DiagnosticStore(folder, undefined, undefined, deliveryScopeOf(options))
    configureDiagnosticStore(store, version)
    const session = new SessionMarker(join(folder, 'session.json'))
    if (session.previousWasCutOff()) recordDiagnostic('warn', 'runtime.previous-session', CUT_OFF)
    session.markStart(now())
    ends.push(() => session.markEnd(now()))
    const uploader = new DiagnosticUploader(store, () => destinationOf(options), options.fetch, now)
    uploader.start()
    ends.push(() => uploader.stop(), startHeartbeat(store, now))
    recordDiagnostic('info', 'diagnostics', 'Persistent diagnostic logging initialized')
  } catch (failure) {
    recordError('diagnostics.initialize', failure)
  }
  return stopOnce(ends)
}

const CUT_OFF = 'Previous session ended without a clean shutdown (crash, forced close or power loss).'

function stopOnce(ends: readonly (() => void)[]): () => void {
  let stopped = false
  return () => {
    if (stopped) return
    stopped = true
    recordDiagnostic('info', 'app', 'Application stopping')
    try {
      for (const end of ends.toReversed()) end()
    } catch {
      // only the marker can fail, and then the next start reports a crash
    }
  }
}
