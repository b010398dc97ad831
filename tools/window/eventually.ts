import { setTimeout as delay } from 'node:timers/promises'

/** Says why something can't be done at this moment, but may be in the next. */
export class NotYet extends Error {}

const patienceMs = 10_000
/** For what waits until a process has come up. */
export const startPatienceMs = 20_000
const pauseMs = 15

/** Tries again until it works out, and fails with the reason of the last try when that takes too long. */
export async function eventually<Value>(
  attempt: () => Promise<Value>,
  patience = patienceMs,
): Promise<Value> {
  const deadline = Date.now() + patience
  for (;;) {
    try {
      return await attempt()
    } catch (reason) {
      if (!(reason instanceof NotYet)) throw reason
      if (Date.now() > deadline) throw new Error(reason.message)
    }
    await delay(pauseMs)
  }
}
