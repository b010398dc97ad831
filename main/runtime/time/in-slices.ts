import { setImmediate } from 'node:timers/promises'

/** Yields a long list in slices, and lets other requests run before each. */
export async function* inSlices<Item>(items: readonly Item[], size: number): AsyncGenerator<Item[]> {
  for (let from = 0; from < items.length; from += size) {
    await setImmediate()
    yield items.slice(from, from + size)
  }
}
