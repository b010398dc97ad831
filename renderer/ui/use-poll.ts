import { useCallback, useEffect, useRef, useState } from 'react'

interface Polled<Value> {
  /** The latest result; kept when a poll fails. */
  readonly value: Value | undefined
  /** Polls immediately. Never rejects. */
  readonly refresh: () => Promise<void>
}

/**
 * Polls on mount and then every `everyMs`, while `isOn`. Failures are silent and requests may overlap, so use
 * it only for background status.
 */
export function usePoll<Value>(ask: () => Promise<Value>, everyMs: number, isOn = true): Polled<Value> {
  const [value, setValue] = useState<Value>()
  const latest = useRef(ask)
  latest.current = ask

  const refresh = useCallback(async () => {
    try {
      setValue(await latest.current()) // a no-op after unmount
    } catch {
      // the next poll retries
    }
  }, [])
  useEffect(() => {
    if (!isOn) return
    void refresh()
    const timer = setInterval(refresh, everyMs)
    return () => {
      clearInterval(timer)
      setValue(undefined) // it would be outdated once it is asked for again
    }
  }, [refresh, everyMs, isOn])
  return { value: isOn ? value : undefined, refresh }
}
