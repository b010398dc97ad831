/*
 * Tests that `setTimer` keeps a wait of 30 days, which it has to split into two system timeouts.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { setTimer } from './clock.ts'

const DAY_MS = 86_400_000

test("a timer beyond the system's longest delay fires on time, and can be cancelled until then", () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const fired: string[] = []
  setTimer(30 * DAY_MS, () => fired.push('kept'))
  const cancel = setTimer(30 * DAY_MS, () => fired.push('cancelled'))
  vi.advanceTimersByTime(30 * DAY_MS - 1)
  expect(fired).toEqual([])
  // By now the second timeout is running, so cancelling must reach that one and not the first.
  cancel()
  vi.advanceTimersByTime(1)
  expect(fired).toEqual(['kept'])
})
