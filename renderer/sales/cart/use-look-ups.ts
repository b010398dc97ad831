import { useState } from 'react'

/** Only a longer look-up counts as busy, or the buttons would flicker at every scan. */
const SLOW_AFTER_MS = 150

export type LookUps = ReturnType<typeof useLookUps>

export function useLookUps() {
  const [isBusy, setBusy] = useState(false)
  const [queue] = useState(() => createLookUpQueue(setBusy))
  return { isBusy, ...queue }
}

/**
 * Keeps the cashier's actions in their order while barcodes or options are looked up: "+" after a scan means
 * the scanned line, and the payment covers everything that was scanned.
 */
export function createLookUpQueue(setBusy: (isBusy: boolean) => void) {
  let last = Promise.resolve()
  let open = 0
  let slow: ReturnType<typeof setTimeout>

  /** Runs the action after those that came before it. */
  function inTurn(action: () => void | Promise<void>): void {
    if (open++ === 0) slow = setTimeout(() => setBusy(true), SLOW_AFTER_MS)
    const done = () => {
      if (--open > 0) return
      clearTimeout(slow)
      setBusy(false)
    }
    last = last
      .then(action)
      .catch(failure => reportError(failure))
      .then(done)
  }
  /** Runs the action once the queue is empty, so also after scans that come later. */
  const afterAll = (action: () => void): void => inTurn(() => (open > 1 ? afterAll(action) : action()))
  return { inTurn, afterAll }
}
