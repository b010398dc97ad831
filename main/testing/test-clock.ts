import { setImmediate } from 'node:timers/promises'
import { replaceClock } from '#main/runtime/index.ts'

interface Timer {
  readonly dueAt: number
  readonly callback: () => void
}

/** Stops the clock of the service process at a moment, until it is disposed: `using clock = testClock()`. */
export function testClock(startAt = '2027-03-01T09:00:00.000Z') {
  let time = Date.parse(startAt)
  const timers = new Set<Timer>()
  const restore = replaceClock({
    now: () => time,
    setTimer(delayMs, callback) {
      const timer = { dueAt: time + delayMs, callback }
      timers.add(timer)
      return () => timers.delete(timer)
    },
  })
  const nextBy = (end: number) =>
    [...timers].filter(({ dueAt }) => dueAt <= end).sort((a, b) => a.dueAt - b.dueAt)[0]

  return {
    /** Fires the timers that fall due, each at its own moment. It doesn't wait for a job's disk or network. */
    async advance(milliseconds: number): Promise<void> {
      const end = time + milliseconds
      for (let timer = nextBy(end); timer; timer = nextBy(end)) {
        timers.delete(timer)
        time = timer.dueAt
        timer.callback()
        await setImmediate()
      }
      time = end
    },
    [Symbol.dispose]: restore,
  }
}
