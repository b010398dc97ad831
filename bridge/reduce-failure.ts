import { wireFormIn } from '#contract/error-payload.ts'

/** Rethrows with only the error payload as the message, if the failure's message ends with one. */
export function reduceFailure(failure: unknown): never {
  const text = failure instanceof Error ? failure.message : String(failure)
  const payload = wireFormIn(text)
  throw payload === undefined ? failure : new Error(payload)
}
