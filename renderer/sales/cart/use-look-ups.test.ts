import { expect, test, vi } from 'vitest'
import { createLookUpQueue } from './use-look-ups.ts'

test.each([
  ['leaves the line before alone, ahead of the answer', 0, false],
  ['leaves it alone until the notice can have been read', 500, false],
  ['changes the selected line after that', 1500, true],
])('behind goods that are refused, a key %s', async (_, pressedAfterMs, acts) => {
  vi.useFakeTimers()
  const { addInTurn, onLatest } = createLookUpQueue(() => {})
  addInTurn(() => false)
  if (pressedAfterMs > 0) await vi.advanceTimersByTimeAsync(pressedAfterMs)
  const changeLine = vi.fn()
  onLatest(changeLine)
  await vi.runAllTimersAsync()
  expect(changeLine).toHaveBeenCalledTimes(acts ? 1 : 0)
  vi.useRealTimers()
})
