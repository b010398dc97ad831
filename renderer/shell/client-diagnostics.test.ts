/*
 * Runs the error reporter against a fake bridge and fake timers, checking what each kind of page
 * event sends and how the rate limit behaves. The reporter keeps its count at module level, so the
 * tests share it.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { installClientDiagnostics, reportClientError } from './client-diagnostics.ts'

/**
 * It rejects each time, so the tests also go through the reporter's swallowing of failed sends.
 */
const report = vi.fn(async (_report: unknown) => {
  throw new Error('The service process is gone')
})

beforeAll(() => {
  vi.useFakeTimers()
})
afterAll(() => {
  vi.useRealTimers()
})
beforeEach(() => {
  // A new window needs strictly more than 60,000 ms, hence the extra one.
  vi.advanceTimersByTime(60_001)
  vi.stubGlobal('desktopApi', { diagnostics: { report } })
})
afterEach(() => {
  vi.unstubAllGlobals()
  report.mockClear()
})

test('uncaught errors are reported', () => {
  // minimal stand-ins for the browser's events
  class ErrorEvent extends Event {
    error = new Error('broken')
  }
  vi.stubGlobal('ErrorEvent', ErrorEvent)
  const page = new EventTarget()
  installClientDiagnostics(page)
  page.dispatchEvent(new ErrorEvent('error'))
  // Not an ErrorEvent, so it counts as a failed resource.
  page.dispatchEvent(new Event('error'))
  page.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: { code: 5 } }))
  // Equality here ignores undefined properties, so the reports without a stack match.
  expect(report.mock.calls).toEqual([
    [{ kind: 'error', message: 'broken', stack: expect.stringMatching(/^\s+at .*client-diagnostics/) }],
    [{ kind: 'resource', message: 'A required client resource failed to load' }],
    [{ kind: 'rejection', message: 'Uncaught client error' }],
  ])
})

test('at most twenty reports a minute are sent, and none without a bridge', () => {
  for (let n = 0; n < 25; n++) reportClientError('react', 'x'.repeat(2000))
  expect(report).toHaveBeenCalledTimes(20)
  expect(report).toHaveBeenLastCalledWith({ kind: 'react', message: 'x'.repeat(1600) })
  vi.advanceTimersByTime(60_001)
  reportClientError('react', 'next minute')
  expect(report).toHaveBeenCalledTimes(21)
  vi.stubGlobal('desktopApi', undefined)
  reportClientError('react', 'alone')
})
