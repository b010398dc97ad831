/*
 * Drives the update controller with a fake client and a test clock. The tests play the client's
 * part by sending notices through `tell`, then read the state and count the calls of `check` and
 * `restart`. Between them they cover the timing of the checks, the way from a found version to its
 * installation, and what is offered after a failure.
 */
import { expect, test, vi } from 'vitest'
import type { UpdateNotice } from '#host/desktop-host.ts'
import { BackgroundJobs, getDiagnostics } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { UpdateController } from './update-controller.ts'

/** A controller whose client does nothing by itself. */
function openUpdater(published: string | null = null) {
  const check = vi.fn(async () => {})
  const restart = vi.fn()
  let tell: (notice: UpdateNotice) => void = () => {}
  const updater = new UpdateController(
    listener => {
      // The constructor of the controller calls this at once, so `tell` reaches the controller by
      // the time `openUpdater` returns.
      tell = listener
      return { check }
    },
    { currentVersion: '1.0.0', restart, publishedVersion: async () => published },
  )
  return { updater, check, restart, tell: (notice: UpdateNotice) => tell(notice) }
}

test('the feed is asked 20 seconds after the start, and then every six hours of it', async () => {
  using clock = testClock()
  const { updater, check } = openUpdater()
  const jobs = new BackgroundJobs()
  updater.start(jobs)
  const checks: number[] = []
  // The steps add up to 19,999 ms, 20 seconds, one millisecond short of six hours, six hours and
  // twelve hours. The second check thus falls six hours after the start, not after the first
  // check.
  for (const ms of [19_999, 1, 6 * 3_600_000 - 20_001, 1, 6 * 3_600_000]) {
    await clock.advance(ms)
    checks.push(check.mock.calls.length)
  }
  expect(checks).toEqual([0, 1, 1, 2, 3])
  await jobs.stop()
})

test('a feed that keeps silent keeps nobody from quitting', async () => {
  using clock = testClock()
  const { updater, check } = openUpdater()
  // This promise never settles. If the job returned it, `jobs.stop()` below would wait for it and
  // the test would run out of time.
  check.mockReturnValue(new Promise(() => {}))
  const jobs = new BackgroundJobs()
  updater.start(jobs)
  await clock.advance(20_000)
  expect(check).toHaveBeenCalledOnce()
  await jobs.stop()
})

test('a download is followed to its end, and only then can be installed', async () => {
  using clock = testClock()
  const { updater, check, restart, tell } = openUpdater()
  tell({ kind: 'checking' })
  tell({ kind: 'found', version: '1.1.0' })
  expect(updater.getState()).toEqual({
    status: 'downloading',
    version: '1.1.0',
    percent: 0,
    checkedAt: '2027-03-01T09:00:00.000Z',
  })
  // Moves the clock on so that the time set by the progress notice differs from that of the found
  // one.
  await clock.advance(1000)
  tell({ kind: 'progress', percent: 40 })
  // Returns without asking the client, because a download is under way; the count of 0 further
  // down proves it.
  await updater.checkNow()
  expect(updater.installNow()).toBe(false)
  expect(updater.getState()).toMatchObject({ percent: 40, checkedAt: '2027-03-01T09:00:01.000Z' })

  tell({ kind: 'downloaded', version: '1.1.0' })
  // whatever fails now, the new version is there
  tell({ kind: 'failed', reason: new Error('late') })
  await updater.checkNow()
  expect(updater.getState()).toMatchObject({ status: 'ready', version: '1.1.0', percent: 100 })
  // Counted before the successful install: neither the two calls of `checkNow` nor the refused
  // `installNow` got through.
  expect([check, restart].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
  expect(updater.installNow()).toBe(true)
  expect(restart).toHaveBeenCalledOnce()
})

// Only a version newer than the running 1.0.0 is offered; an equal one or none leaves `version`
// null.
test.each([
  ['1.1.0', '1.1.0'],
  ['1.0.0', null],
  [null, null],
])('after a failed check, a feed that names %s has the screens offer %s', async (published, offered) => {
  const { updater, check } = openUpdater(published)
  // The diagnostic must name the cause, 'no network', and not the outer 'fetch failed'.
  check.mockRejectedValue(new TypeError('fetch failed', { cause: new Error('no network') }))
  await updater.checkNow()
  expect(updater.getState()).toMatchObject({ status: 'error', version: offered, percent: null })
  expect(getDiagnostics()[0]?.message).toBe('auto-update check failed: no network')
})
