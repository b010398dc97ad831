import { recordDiagnostic } from './diagnostic-log.ts'
import type { DiagnosticStore } from './diagnostic-store.ts'

const INTERVAL_MS = 5 * 60_000
const FIRST_PRUNE_MS = 5000
const PRUNE_INTERVAL_MS = 24 * 3_600_000

/** Records the health of the process now and then, and prunes the journal once a day. Gives what stops it. */
export function startHeartbeat(store: DiagnosticStore, now: () => number): () => void {
  let lastPrune = now()
  const prune = () => {
    lastPrune = now()
    store.prune(lastPrune)
  }
  // a full journal takes a moment to read, and the start is no time for that
  const firstPrune = setTimeout(prune, FIRST_PRUNE_MS).unref()
  const heartbeat = setInterval(() => {
    if (now() - lastPrune >= PRUNE_INTERVAL_MS) prune()
    recordDiagnostic('info', 'runtime.health', healthOf(store))
  }, INTERVAL_MS).unref()
  return () => {
    clearTimeout(firstPrune)
    clearInterval(heartbeat)
  }
}

function healthOf(store: DiagnosticStore): string {
  const { pending, writeFailures } = store.status()
  const rssMiB = Math.round(process.memoryUsage.rss() / 1024 ** 2)
  const uptime = Math.round(process.uptime())
  return `uptimeSeconds=${uptime} rssMiB=${rssMiB} pendingLogs=${pending} logWriteFailures=${writeFailures}`
}
