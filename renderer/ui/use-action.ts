import { useRef, useState } from 'react'
import { toAuthError } from '#bridge/boundary-errors.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { currentDirection } from './language.ts'

interface ActionOptions {
  /** For reads, such as a look-up by scanner, where a second one must not be lost. */
  readonly mayOverlap?: boolean
}

/** Runs a mutation and tracks its busy and error state. A second press while it runs does nothing. */
export function useAction({ mayOverlap = false }: ActionOptions = {}) {
  // not `isBusy`: two presses can arrive before the next render
  const isRunning = useRef(false)
  const [isBusy, setBusy] = useState(false)
  const [error, setError] = useState<DomainErrorPayload>()

  /** Resolves to true when this work ran and succeeded; a failure goes to `error`. */
  async function run(work: () => Promise<unknown>): Promise<boolean> {
    if (isRunning.current && !mayOverlap) return false
    isRunning.current = true
    setBusy(true)
    setError(undefined)
    try {
      await work()
      return true
    } catch (failure) {
      setError(toAuthError(failure, currentDirection()))
      return false
    } finally {
      isRunning.current = false
      setBusy(false)
    }
  }
  return { isBusy, error, run, clearError: () => setError(undefined) }
}
