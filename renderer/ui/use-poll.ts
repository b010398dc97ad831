import { useCallback, useEffect, useRef, useState } from 'react'

interface Polled<Value> {
  /** The last answer; a failure leaves it in place. */
  readonly value: Value | undefined
  /** Asks once more, out of turn. It never fails. */
  readonly refresh: () => Promise<void>
}

/**
 * Asks when the screen opens and then in a fixed rhythm, for what may go unseen: a failure shows nowhere, and
 * no question waits for the one before. What can't be asked here is switched off.
 */
export function usePoll<Value>(ask: () => Promise<Value>, everyMs: number, isOn = true): Polled<Value> {
  const [value, setValue] = useState<Value>()
  const latest = useRef(ask)
  latest.current = ask

  const refresh = useCallback(async () => {
    try {
      setValue(await latest.current()) // does nothing once the screen is gone
    } catch {
      // the next turn asks again
    }
  }, [])
  useEffect(() => {
    if (!isOn) return
    void refresh()
    const timer = setInterval(refresh, everyMs)
    return () => clearInterval(timer)
  }, [refresh, everyMs, isOn])
  return { value: isOn ? value : undefined, refresh }
}
