import { HostFailure } from '../desktop-host.ts'

/** Enough for any short step of the browser, even on a slow and busy machine. */
export const STEP_MS = 30_000

/** Gives up on a step of the browser. The caller must close what may still be working on it. */
export async function within<Value>(ms: number, step: Promise<Value>): Promise<Value> {
  const late = Promise.withResolvers<never>()
  const timer = setTimeout(() => late.reject(new HostFailure({ code: 'layoutTooSlow' })), ms)
  try {
    return await Promise.race([step, late.promise])
  } finally {
    clearTimeout(timer)
  }
}
