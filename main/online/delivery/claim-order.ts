import type { InboxState } from '#contract/online.ts'
import { type Db, findRow, isoNow, mustExist, updateRow } from '#main/runtime/index.ts'
import { isTaken } from '#main/sales/index.ts'
import { onlineOrderInbox } from '../tables.ts'
import { type DeliveredOrder, orderIn } from './delivered-orders.ts'
import type { DeviceSession } from './device-session.ts'
import { isRefusal } from './failure-code.ts'

interface Claimed {
  /** As it is after the answer: a cashier may have opened it meanwhile. */
  readonly order: DeliveredOrder
  /** This device processes the order, which has no invoice yet. */
  readonly isOurs: boolean
  /** The platform gives the order to nobody, because it was cancelled there. */
  readonly isGivenUp: boolean
  readonly isInvoiced: boolean
}

/** This device processes the order, or did until it was sold. */
export const hasClaim = ({ claimToken, processingDeviceId, deviceId }: DeliveredOrder): boolean =>
  claimToken !== null && processingDeviceId === deviceId

/** Asks the platform for an order. Of several devices that do, one gets it. `soldAs` is the sale that it has here. */
export async function claimOrder(
  db: Db,
  session: DeviceSession,
  found: DeliveredOrder,
  { soldAs }: { readonly soldAs?: string | null } = {},
): Promise<Claimed> {
  const { id, orderId } = found
  const answer = await session.claim(orderId).catch(failure => {
    if (orderIn(found).status !== 'cancelled' || !isRefusal(failure)) throw failure
  })
  if (!answer) {
    const order = mustExist(findRow(db, onlineOrderInbox, id))
    return { order, isOurs: !isTaken(order), isInvoiced: false, isGivenUp: true }
  }
  const { owned, saleId, deviceId, claimToken } = answer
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
  return { order, isOurs, isInvoiced, isGivenUp: false }
}

function stateOfClaimed({ state, saleId }: DeliveredOrder): InboxState {
  if (saleId !== null) return 'LINKED'
  return state === 'REVIEW' ? state : 'CLAIMED'
}
