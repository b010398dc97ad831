import { setImmediate } from 'node:timers/promises'
import type { Db, Tx } from '#main/runtime/index.ts'

const SLICE_MS = 10

/**
 * Repeats the step until it says that nothing is left. Every commit waits for the disk, so a transaction takes as many
 * steps as fit into 10 ms; requests run between them.
 */
export async function inShortTransactions(
  db: Db,
  signal: AbortSignal,
  step: (tx: Tx) => boolean,
): Promise<void> {
  let isMoreLeft = true
  while (isMoreLeft) {
    await setImmediate()
    signal.throwIfAborted()
    const end = performance.now() + SLICE_MS
    isMoreLeft = db.transaction(tx => {
      while (step(tx)) if (performance.now() > end) return true
      return false
    })
  }
}
