import { eq } from 'drizzle-orm'
import { sumOf } from '#common/sum-of.ts'
import type { ChangedItem, Unsettled, UnsettledChange } from '#contract/restaurant.ts'
import { onlineOrderChanges } from '#main/online/tables.ts'
import { prepared, type Reader, type Slot } from '#main/runtime/index.ts'

/** What a customer has changed in an online order since the kitchen began, or since its invoice. */
export interface LateChange {
  readonly toMake: readonly ChangedItem[]
  /** When the kitchen got the order back, if it had finished it. */
  readonly backSince: string | null
  readonly unsettled: UnsettledChange | undefined
}

const selectChange = prepared((db, kitchenOrderId: Slot<string>) =>
  db.select().from(onlineOrderChanges).where(eq(onlineOrderChanges.kitchenOrderId, kitchenOrderId)),
)

export function readLateChange(db: Reader, kitchenOrderId: string): LateChange | undefined {
  const change = selectChange.get(db, kitchenOrderId)
  if (!change) return undefined
  return {
    toMake: JSON.parse(change.toMakeJson),
    backSince: change.backSince,
    unsettled: unsettledOf(change),
  }
}

/** By how much an order has changed. */
export const changedCents = ({ items, otherCents = 0 }: Unsettled): number =>
  sumOf(items, item => item.amountCents) + otherCents

type ChangeRow = Pick<typeof onlineOrderChanges.$inferSelect, 'id' | 'unsettledJson'>

export function unsettledOf(change: ChangeRow | undefined): UnsettledChange | undefined {
  if (!change?.unsettledJson) return undefined
  const unsettled: Unsettled = JSON.parse(change.unsettledJson)
  const {
    cancelledCents = 0,
    paidAgainCents = 0,
    overpaidOnlineCents = 0,
    cashOfOtherDeviceCents = 0,
  } = unsettled
  const paidCents = cancelledCents + paidAgainCents + overpaidOnlineCents + cashOfOtherDeviceCents
  const amountCents = changedCents(unsettled) - paidCents
  return { ...unsettled, id: change.id, amountCents }
}
