/** A random integer from 0 up to, but excluding, `below`. */
export type Random = (below: number) => number

/** The same numbers for the same seed. */
export function randomNumbers(seed: number): Random {
  let state = seed
  return below => {
    state = (state * 48_271) % 0x7fffffff
    return state % below
  }
}

export const pick = <Item>(random: Random, items: readonly Item[]): Item =>
  items[random(items.length)] as Item
