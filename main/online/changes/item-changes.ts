/*
 * Works out how two states of an order differ: new items count as plus, old ones as minus, and
 * equal dishes are added up.
 */
import type { OnlineOrderItem } from '#contract/online.ts'
import type { ChangedItem } from '#contract/restaurant.ts'

/** What is more and what is less than before, by dish and addition. */
export const changeBetween = (
  before: readonly OnlineOrderItem[],
  after: readonly OnlineOrderItem[],
): ChangedItem[] =>
  sumOfChanges([...after.map(item => counted(item, 1)), ...before.map(item => counted(item, -1))])

/** Several changes as one; what cancels out is left out. */
export function sumOfChanges(changes: readonly ChangedItem[]): ChangedItem[] {
  const sums = new Map<string, ChangedItem>()
  for (const change of changes) {
    // A JSON array keeps the name and the addition apart, so two different pairs can't run
    // together into one key.
    const key = JSON.stringify([change.productName, change.manualAddition])
    const { quantity, amountCents } = sums.get(key) ?? { quantity: 0, amountCents: 0 }
    sums.set(key, {
      ...change,
      quantity: quantity + change.quantity,
      amountCents: amountCents + change.amountCents,
    })
  }
  // One tea going from 500 to 600 cents has quantity 0 but amount 100, and stays.
  return [...sums.values()].filter(({ quantity, amountCents }) => quantity !== 0 || amountCents !== 0)
}

const counted = (
  { productName, manualAddition, quantity, lineTotalCents }: OnlineOrderItem,
  times: 1 | -1,
): ChangedItem => ({
  productName,
  ...(manualAddition && { manualAddition }),
  quantity: times * quantity,
  amountCents: times * lineTotalCents,
})
