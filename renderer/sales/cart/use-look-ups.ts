import { useState } from 'react'

/** Only a longer look-up counts as busy, or the buttons would flicker at every scan. */
const SLOW_AFTER_MS = 150
/** When the cashier should hear of it. */
export const LOOK_UP_LATE_MS = 2000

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
  let misses = 0
  let isLatestMissed = false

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

  /** The same for goods; `add` answers false if they were refused. */
  const addInTurn = (add: () => boolean | Promise<boolean>): void =>
    inTurn(async () => {
      isLatestMissed = !(await add())
      if (isLatestMissed) misses++
    })

  /** For a key that means the latest goods. If they aren't added after all, it must not change the line before. */
  function onLatest(action: () => void | Promise<void>, otherwise?: () => void): void {
    const before = misses
    inTurn(() => (misses > before && isLatestMissed ? otherwise?.() : action()))
  }

  /**
   * Runs the action once the queue is empty, so also after scans that come later. If goods aren't added meanwhile,
   * it doesn't: the cashier has to see that first.
   */
  function afterAll(action: () => void, before = misses): void {
    inTurn(() => {
      if (open > 1) afterAll(action, before)
      else if (misses === before) action()
    })
  }
  return { inTurn, addInTurn, onLatest, afterAll, isWaiting: () => open > 0 }
}
