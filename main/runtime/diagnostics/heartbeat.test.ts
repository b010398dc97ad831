import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { getDiagnostics } from './diagnostic-log.ts'
import { DiagnosticStore } from './diagnostic-store.ts'
import { startHeartbeat } from './heartbeat.ts'

test('the journal is pruned soon after the start and then daily, the health told every five minutes', () => {
  vi.useFakeTimers()
  try {
    const store = new DiagnosticStore(temporaryFolder())
    const prune = vi.spyOn(store, 'prune')
    const stop = startHeartbeat(store, Date.now)
    vi.advanceTimersByTime(23 * 3_600_000)
    expect(prune).toHaveBeenCalledTimes(1)
    expect(getDiagnostics()[0]?.message).toMatch(
      /^uptimeSeconds=\d+ rssMiB=\d+ pendingLogs=0 logWriteFailures=0$/,
    )
    vi.advanceTimersByTime(2 * 3_600_000)
    expect(prune).toHaveBeenCalledTimes(2)
    stop()
    expect(vi.getTimerCount()).toBe(0)
  } finally {
    vi.useRealTimers()
  }
})
