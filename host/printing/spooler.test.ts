/*
 * Gives `withinTime` work that ends only when its signal aborts, under fake timers, so that limits
 * of many minutes pass at once.
 */
import { expect, test, vi } from 'vitest'
import { DIALOG_MS, WORK_MS, withinTime } from './spooler.ts'

const hangs = (signal: AbortSignal) =>
  new Promise<never>((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)))

test.each([
  ['a driver that hangs is given up', false, WORK_MS, 'noPrintAnswer'],
  ['one that asks the user something has the time of a dialog', true, WORK_MS + DIALOG_MS, 'printCancelled'],
])('%s', async (_, asks, limit, code) => {
  vi.useFakeTimers()
  try {
    const ended = vi.fn()
    withinTime(new AbortController().signal, WORK_MS, hangs, () => asks).catch(ended)
    // Nothing may end a millisecond early. When the user is asked, the dialog's 15 minutes start
    // after the first minute, which makes 16.
    await vi.advanceTimersByTimeAsync(limit - 1)
    expect(ended).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
    expect(ended).toHaveBeenCalledWith(expect.objectContaining({ reason: { code } }))
  } finally {
    vi.useRealTimers()
  }
})
