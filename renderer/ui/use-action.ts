import { useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { currentDirection } from './language.ts'

/** One change that the user sends, with what the form shows of it meanwhile and when it is refused. */
export function useAction() {
  const [isBusy, setBusy] = useState(false)
  const [error, setError] = useState<DomainErrorPayload>()

  /** Says whether the work was done. */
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
