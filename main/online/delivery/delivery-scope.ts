import { createHash } from 'node:crypto'
import { and, eq, exists, isNotNull, ne, or } from 'drizzle-orm'
import { restaurantOrders } from '#main/restaurant/tables.ts'
import {
  type Db,
  insertRow,
  isoNow,
  prepared,
  type Reader,
  type Slot,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { onlineOrderInbox, onlineOrderSyncStates } from '../tables.ts'

const ORDERS_OF = ['serverUrl', 'tenantId', 'branchId'] as const
const PARTS = [...ORDERS_OF, 'deviceId'] as const

/** Whose orders a connection delivers, and to which device. */
export type DeliveryScope = Readonly<Record<(typeof PARTS)[number], string>> & {
  /** Follows from the other fields. The rows of inbox and outbox carry it. */
  readonly namespace: string
}

export function deliveryScope(parts: Omit<DeliveryScope, 'namespace'>): DeliveryScope {
  const text = PARTS.map(part => parts[part]).join('|')
  return { ...parts, namespace: createHash('sha256').update(text).digest('hex') }
}

const selectState = prepared((db, namespace: Slot<string>) =>
  db.select().from(onlineOrderSyncStates).where(eq(onlineOrderSyncStates.namespace, namespace)),
)

const selectCurrent = prepared(db =>
  db.select().from(onlineOrderSyncStates).where(eq(onlineOrderSyncStates.isCurrent, true)),
)

const selectBranches = prepared(db => {
  const { tenantId, branchId } = onlineOrderSyncStates
  return db.selectDistinct({ tenantId, branchId }).from(onlineOrderSyncStates)
})

/** The till received the orders of another branch until now. */
export function isOfOtherBranch(db: Reader, { tenantId, branchId }: DeliveryScope): boolean {
  const branches = selectBranches.all(db)
  const isKnown = branches.some(each => each.tenantId === tenantId && each.branchId === branchId)
  return branches.length > 0 && !isKnown
}

/** Makes this connection the one in use. What earlier ones have stored stays. */
export function initializeScope(db: Db, scope: DeliveryScope): void {
  const state = selectState.get(db, scope.namespace)
  if (state && PARTS.some(part => state[part] !== scope[part])) throw new Error('DELIVERY_SCOPE_CHANGED')
  if (state?.isCurrent) return
  db.transaction(tx => {
    const before = selectCurrent.get(tx)
    // a device that was registered anew goes on with the same orders
    const goesOn = before && ORDERS_OF.every(part => before[part] === scope[part])
    const use = { isCurrent: true, startedAt: goesOn ? before.startedAt : isoNow() }
    tx.update(onlineOrderSyncStates).set({ isCurrent: false }).run()
    if (state) updateRow(tx, onlineOrderSyncStates, state.id, use)
    else insertRow(tx, onlineOrderSyncStates, { ...scope, ...use })
    if (!goesOn) noteHandedOverBefore(tx, scope)
  })
}

/** The platform may have no news of what was handed over while it had no durable delivery. */
function noteHandedOverBefore(tx: Tx, scope: DeliveryScope): void {
  const { namespace, paymentStatus, kitchenOrderId } = onlineOrderInbox
  const { id, status, servedAt } = restaurantOrders
  const served = tx
    .select({ id })
    .from(restaurantOrders)
    .where(and(eq(id, kitchenOrderId), or(eq(status, 'completed'), isNotNull(servedAt))))
  tx.update(onlineOrderInbox)
    .set({ handedOverBefore: true })
    .where(and(eq(namespace, scope.namespace), ne(paymentStatus, 'paid'), exists(served)))
    .run()
}

/** The server offers no durable delivery any more. If it does again, that is a new beginning. */
export function endScope(db: Db): void {
  const current = selectCurrent.get(db)
  if (current) db.transaction(tx => updateRow(tx, onlineOrderSyncStates, current.id, { isCurrent: false }))
}

/** By which orders come, even if the network is away just now. Undefined while they are polled. */
export const currentScope = (db: Reader): DeliveryScope | undefined => selectCurrent.get(db)

/** Whether something happened before the connection began. */
export function isBeforeStart(db: Reader, { namespace }: DeliveryScope, time: string): boolean {
  const startedAt = selectState.get(db, namespace)?.startedAt
  return Boolean(startedAt && time < startedAt)
}

/** The number of the last event that was read. */
export const lastReadOf = (db: Db, { namespace }: DeliveryScope): number =>
  selectState.get(db, namespace)?.readUpTo ?? 0
