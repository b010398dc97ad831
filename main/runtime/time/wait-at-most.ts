import { setTimer } from './clock.ts'

/** Waits until the work has ended or the time is over. The work isn't stopped, and must not reject. */
export async function waitAtMost(limitMs: number, work: Promise<void>): Promise<void> {
  const { promise: timeout, resolve } = Promise.withResolvers<void>()
  const cancel = setTimer(limitMs, resolve)
  await Promise.race([work, timeout]).finally(cancel)
}
