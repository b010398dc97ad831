import type { BackgroundJobs } from '../time/background-jobs.ts'
import { recordDiagnostic } from './diagnostic-log.ts'
import type { DiagnosticStore } from './diagnostic-store.ts'

const INTERVAL_MS = 5 * 60_000
const FIRST_PRUNE_MS = 5000
const PRUNE_INTERVAL_MS = 24 * 3_600_000

/** Logs the health of the process every five minutes, and prunes the journal once a day. */
export function startHeartbeat(jobs: BackgroundJobs, store: DiagnosticStore): void {
  jobs.add({
    scope: 'diagnostics',
    // a full journal takes a moment to read, which would delay the start
    firstAfterMs: FIRST_PRUNE_MS,
    everyMs: PRUNE_INTERVAL_MS,
    run: () => store.prune(),
  })
  jobs.add({
    scope: 'runtime.health',
    everyMs: INTERVAL_MS,
    run: () => recordDiagnostic('info', 'runtime.health', healthOf(store)),
  })
}

function healthOf(store: DiagnosticStore): string {
  const { pending, writeFailures } = store.status()
  const rssMiB = Math.round(process.memoryUsage.rss() / 1024 ** 2)
  const uptime = Math.round(process.uptime())
  return `uptimeSeconds=${uptime} rssMiB=${rssMiB} pendingLogs=${pending} logWriteFailures=${writeFailures}`
}
