import type { InboxState } from '#contract/online.ts'
import { type Db, findRow, isoNow, mustExist, updateRow } from '#main/runtime/index.ts'
import { onlineOrderInbox } from '../tables.ts'
import type { DeliveredOrder } from './delivered-orders.ts'
import type { DeviceSession } from './device-session.ts'

interface Claimed {
  /** As it is after the answer: a cashier may have opened it meanwhile. */
  readonly order: DeliveredOrder
  /** This device processes the order, which has no invoice yet. */
  readonly isOurs: boolean
  readonly isInvoiced: boolean
}

/** This device processes the order, or did until it was sold. */
export const hasClaim = ({ claimToken, processingDeviceId, deviceId }: DeliveredOrder): boolean =>
  claimToken !== null && processingDeviceId === deviceId

/** Asks the platform for an order. Of several devices that do, one gets it. `soldAs` is the sale that it has here. */
export async function claimOrder(
  db: Db,
  session: DeviceSession,
  { id, orderId }: DeliveredOrder,
  { soldAs }: { readonly soldAs?: string | null } = {},
): Promise<Claimed> {
  const { owned, saleId, deviceId, claimToken } = await session.claim(orderId)
  const isInvoiced = Boolean(saleId) && saleId !== soldAs
  const isOurs = owned && !isInvoiced
  const now = isoNow()
  const order = db.transaction(tx => {
    const current = mustExist(findRow(tx, onlineOrderInbox, id))
    const claim = {
      processingDeviceId: deviceId,
      claimToken: isOurs ? (claimToken ?? current.claimToken) : null,
      state: isOurs ? stateOfClaimed(current) : 'OBSERVER',
      error: null,
      triedAt: now,
      updatedAt: now,
    } as const
    updateRow(tx, onlineOrderInbox, id, claim)
    return { ...current, ...claim }
  })
  return { order, isOurs, isInvoiced }
}

function stateOfClaimed({ state, saleId }: DeliveredOrder): InboxState {
  if (saleId !== null) return 'LINKED'
  return state === 'REVIEW' ? state : 'CLAIMED'
}
