import { expect, test, vi } from 'vitest'
import EndWhatHangs from './end-what-hangs.ts'

test('a run in which nothing moves ends, and names the file', () => {
  vi.useFakeTimers()
  const exit = vi.spyOn(process, 'exit').mockReturnValue(undefined as never)
  const told = vi.spyOn(console, 'error').mockReturnValue()
  const run = new EndWhatHangs()
  for (const moduleId of ['fine.test.ts', 'blocked.test.ts']) run.onTestModuleQueued({ moduleId })
  vi.advanceTimersByTime(9 * 60_000)
  run.onTestModuleEnd({ moduleId: 'fine.test.ts' })
  vi.advanceTimersByTime(9 * 60_000)
  expect(exit).not.toHaveBeenCalled()
  vi.advanceTimersByTime(60_000)
  expect(exit).toHaveBeenCalledWith(1)
  expect(told.mock.calls.join()).toMatch(/in blocked\.test\.ts$/)
})
