import { useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { currentDirection } from './language.ts'

/** Runs a mutation and tracks its busy and error state. */
export function useAction() {
  const [isBusy, setBusy] = useState(false)
  const [error, setError] = useState<DomainErrorPayload>()

  /** Resolves to true on success; a failure goes to `error`. */
  async function run(work: () => Promise<unknown>): Promise<boolean> {
    setBusy(true)
    setError(undefined)
    try {
      await work()
      return true
    } catch (failure) {
      setError(toAuthError(failure, currentDirection()))
      return false
    } finally {
      setBusy(false)
    }
  }
  return { isBusy, error, run, clearError: () => setError(undefined) }
}
