import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

/** Only a longer look-up counts as busy, or the buttons would flicker at every scan. */
const SLOW_AFTER_MS = 150
/** When the cashier should hear of it. */
export const LOOK_UP_LATE_MS = 2000
/** Whoever presses a key so soon after goods were refused hasn't seen it yet, and means those goods. */
export const UNSEEN_MS = 1000

export type LookUps = ReturnType<typeof useLookUps>

const busyStore = createStore(() => ({ isBusy: false }))

/** The counter's. Like its cart, they outlive a screen: whoever comes back pays for the latest goods as well. */
export const lookUps = createLookUpQueue(isBusy => busyStore.setState({ isBusy }))

export function useLookUps() {
  const { isBusy } = useStore(busyStore)
  return { isBusy, ...lookUps }
}

/**
 * Keeps the cashier's actions in their order while barcodes or options are looked up: "+" after a scan means
 * the scanned line, and the payment covers everything that was scanned.
 */
export function createLookUpQueue(setBusy: (isBusy: boolean) => void) {
  let last = Promise.resolve()
  let open = 0
  let slow: ReturnType<typeof setTimeout>
  /** When the latest goods were refused; never, if they were added. */
  let refusedAt = Number.NEGATIVE_INFINITY
  /** The payment that opens once all goods are in the cart. */
  let waiting: (() => void) | undefined
  /** When refused goods last stopped it; never, if any were entered since. */
  let stoppedAt = Number.NEGATIVE_INFINITY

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

  /** The same for goods, as soon as they are entered. `add` gets that moment, and answers false if they were refused. */
  function addInTurn(add: (enteredAt: number) => boolean | Promise<boolean>): void {
    const enteredAt = performance.now()
    stoppedAt = Number.NEGATIVE_INFINITY
    inTurn(async () => {
      const isAdded = await add(enteredAt)
      refusedAt = isAdded ? Number.NEGATIVE_INFINITY : performance.now()
      if (isAdded || !waiting) return
      waiting = undefined
      stoppedAt = refusedAt
    })
  }

  /** For a key that means the latest goods. If they aren't added after all, it must not change the line before. */
  function onLatest(action: () => void | Promise<void>): void {
    const pressedAt = performance.now()
    inTurn(() => (pressedAt < refusedAt + UNSEEN_MS ? undefined : action()))
  }
  /** Whether the latest goods still have no line, as far as the cashier knows. */
  const isLatestOpen = (): boolean => open > 0 || performance.now() < refusedAt + UNSEEN_MS

  /**
   * Runs the action once the queue is empty, so also after scans that come later. If goods aren't added meanwhile,
   * it doesn't: the cashier has to see that first. Of several that wait, only the latest runs.
   */
  function afterAll(action: () => void): void {
    if (performance.now() < stoppedAt + UNSEEN_MS) return
    const wait = (): void =>
      inTurn(() => {
        if (waiting !== wait) return
        if (open > 1) return wait()
        waiting = undefined
        action()
      })
    waiting = wait
    wait()
  }
  return { inTurn, addInTurn, onLatest, isLatestOpen, afterAll }
}
