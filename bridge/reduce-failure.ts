import { wireFormIn } from '#contract/error-payload.ts'

/** Fails again with the error payload alone, where the text of the failure ends with one. */
export function reduceFailure(failure: unknown): never {
  const text = failure instanceof Error ? failure.message : String(failure)
  const payload = wireFormIn(text)
  throw payload === undefined ? failure : new Error(payload)
}
