import { setTimer } from './clock.ts'

/** Waits on the service's clock, so a test can move the time on. */
export const pause = (delayMs: number): Promise<void> => new Promise(resolve => setTimer(delayMs, resolve))
