/*
 * Drives the reporter by hand under fake timers, with `process.exit` replaced by a mock that only
 * records its calls.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import EndWhatHangs from './end-what-hangs.ts'

const exit = vi.spyOn(process, 'exit')
beforeEach(() => {
  vi.useFakeTimers()
  exit.mockReset().mockReturnValue(undefined as never)
})

test('a run in which nothing moves ends, and names the file', () => {
  const told = vi.spyOn(console, 'error').mockReturnValue()
  const run = new EndWhatHangs()
  for (const moduleId of ['fine.test.ts', 'blocked.test.ts']) run.onTestModuleQueued({ moduleId })
  vi.advanceTimersByTime(9 * 60_000)
  run.onTestModuleEnd({ moduleId: 'fine.test.ts' })
  // The module that ended at minute 9 began the ten minutes anew, so minute 18 is still quiet and
  // minute 19 ends the run.
  vi.advanceTimersByTime(9 * 60_000)
  expect(exit).not.toHaveBeenCalled()
  vi.advanceTimersByTime(60_000)
  expect(exit).toHaveBeenCalledWith(1)
  expect(told.mock.calls.join()).toMatch(/in blocked\.test\.ts$/)
})

test('a run whose tests are done ends with their result, whoever still holds its output', () => {
  const run = new EndWhatHangs()
  run.onTestModuleQueued({ moduleId: 'fine.test.ts' })
  run.onTestRunEnd()
  vi.advanceTimersByTime(60_000)
  // One call without a code, which keeps the exit code already set.
  expect(exit.mock.calls).toEqual([[]])
})
