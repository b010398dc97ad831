import { setTimeout as delay } from 'node:timers/promises'

/** Thrown by an attempt to make `eventually` retry it. */
export class NotYet extends Error {}

/** The timeout. Only a failing step waits this long, so it can be generous for busy machines. */
export const patienceMs = 60_000
const pauseMs = 15

/** Retries while the attempt throws `NotYet`; at the timeout, fails with the last message. */
export async function eventually<Value>(attempt: () => Promise<Value>): Promise<Value> {
  const deadline = Date.now() + patienceMs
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
