/*
 * Tests when background jobs run and what stops them: schedules, calls that are merged, stopping
 * and resuming, and the context a run sees. The tests of timing move a test clock forward and
 * compare the recorded times or steps; the one about overlapping calls holds its run open with
 * promises instead.
 */
import { setTimeout as delay } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { currentDiagnosticContext, getDiagnostics, withDiagnosticContext } from '../diagnostics/index.ts'
import { currentWebRequest, runInWebRequest } from '../requests/web-request.ts'
import { BackgroundJobs } from './background-jobs.ts'
import { nowMs } from './clock.ts'

test('a job keeps its schedule, also after a failure, which is logged', async () => {
  using clock = testClock()
  const start = nowMs()
  const runs: number[] = []
  const run = () => {
    runs.push(nowMs() - start)
    if (runs.length === 2) throw new Error('no line')
  }
  new BackgroundJobs().add({ scope: 'sync', firstAfterMs: 5000, everyMs: 60_000, run })
  await clock.advance(130_000)
  // The second run throws, and the third still comes 60 s after it; a fourth would be due at
  // 185,000, past the end of the test.
  expect(runs).toEqual([5000, 65_000, 125_000])
  expect(getDiagnostics()[0]).toMatchObject({ level: 'error', scope: 'sync', message: 'no line' })
})

test('a burst of calls causes one run, timed from the first call', async () => {
  using clock = testClock()
  const start = nowMs()
  const runs: number[] = []
  // Without `everyMs` the job has no schedule, so the run can only come from the calls below.
  const job = new BackgroundJobs().add({ scope: 'posting', run: () => runs.push(nowMs() - start) })
  // The last call comes at 900 ms. If each call started the wait anew, the run would come at 2400
  // and not at 1500.
  for (let request = 0; request < 10; request++) {
    job.runAfter(1500)
    await clock.advance(100)
  }
  await clock.advance(60_000)
  expect(runs).toEqual([1500])
})

test('calls during a run cause one more run after it, never a concurrent one', async () => {
  const steps: string[] = []
  const entered = Promise.withResolvers<void>()
  const gate = Promise.withResolvers<void>()
  const job = new BackgroundJobs().add({
    scope: 'orders',
    async run() {
      steps.push('start')
      entered.resolve()
      await gate.promise
      steps.push('end')
    },
  })
  void job.runNow()
  // The next calls must find the first run in progress, or they wouldn't test what happens during
  // one.
  await entered.promise
  // Both calls share the one run that follows, so `steps` shows two runs and not three.
  const later = Promise.all([job.runNow(), job.runNow()])
  gate.resolve()
  await later
  expect(steps).toEqual(['start', 'end', 'start', 'end'])
})

test('stopping aborts the run, waits for its end, and nothing runs until the jobs resume', async () => {
  using clock = testClock()
  const jobs = new BackgroundJobs()
  const steps: string[] = []
  const job = jobs.add({
    scope: 'backup',
    everyMs: 1000,
    async run(signal) {
      steps.push('start')
      // An hour is far more than the test advances, so only the abort can end this wait; `finally`
      // records the end in that case too.
      await delay(3_600_000, undefined, { signal }).finally(() => steps.push('end'))
    },
  })
  await clock.advance(1000)
  await jobs.stop()
  expect(steps).toEqual(['start', 'end'])
  // A run that ends because it was aborted isn't logged as a failure.
  expect(getDiagnostics().filter(({ scope }) => scope === 'backup')).toEqual([])

  // While the jobs are stopped, a direct call resolves without a run, and the schedule rests too.
  await job.runNow()
  await clock.advance(5000)
  expect(steps).toHaveLength(2)
  jobs.resume()
  await clock.advance(1000)
  expect(steps).toHaveLength(3)
  // The third run is still in its wait and has to be ended.
  await jobs.stop()
})

test('a job does not inherit the context of the request that triggered it', async () => {
  let seen: unknown
  const job = new BackgroundJobs().add({
    scope: 'posting',
    run() {
      seen = [currentWebRequest(), currentDiagnosticContext()]
    },
  })
  const browser = { tokenHash: 'hash', deviceLabel: 'browser', setSessionToken() {} }
  const request = { requestId: '1', operation: 'sales:complete', actorId: 'sara', source: 'cloud' } as const
  // The job was made outside both contexts, so its run must see neither, although the call is made
  // within them.
  await runInWebRequest(browser, () => withDiagnosticContext(request, () => job.runNow()))
  expect(seen).toEqual([undefined, {}])
})
