import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { BackgroundJobs } from '../time/background-jobs.ts'
import { getDiagnostics } from './diagnostic-log.ts'
import { DiagnosticStore } from './diagnostic-store.ts'
import { startHeartbeat } from './heartbeat.ts'

test('the journal is pruned soon after the start and then daily, and the health is logged every five minutes', async () => {
  using clock = testClock()
  const store = new DiagnosticStore(temporaryFolder())
  const prune = vi.spyOn(store, 'prune')
  startHeartbeat(new BackgroundJobs(), store)
  await clock.advance(23 * 3_600_000)
  expect(prune).toHaveBeenCalledTimes(1)
  expect(getDiagnostics()[0]?.message).toMatch(
    /^uptimeSeconds=\d+ rssMiB=\d+ pendingLogs=0 logWriteFailures=0$/,
  )
  await clock.advance(2 * 3_600_000)
  expect(prune).toHaveBeenCalledTimes(2)
})
