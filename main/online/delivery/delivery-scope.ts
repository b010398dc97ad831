import { createHash } from 'node:crypto'
import { eq } from 'drizzle-orm'
import { type Db, insertRow, prepared, type Slot, updateRow } from '#main/runtime/index.ts'
import { onlineOrderSyncStates } from '../tables.ts'

const PARTS = ['serverUrl', 'tenantId', 'branchId', 'deviceId'] as const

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

/** Makes this connection the one in use. What earlier ones have stored stays. */
export function initializeScope(db: Db, scope: DeliveryScope): void {
  const state = selectState.get(db, scope.namespace)
  if (state && PARTS.some(part => state[part] !== scope[part])) throw new Error('DELIVERY_SCOPE_CHANGED')
  if (state?.isCurrent) return
  db.transaction(tx => {
    tx.update(onlineOrderSyncStates).set({ isCurrent: false }).run()
    if (state) updateRow(tx, onlineOrderSyncStates, state.id, { isCurrent: true })
    else insertRow(tx, onlineOrderSyncStates, { ...scope, isCurrent: true })
  })
}

/** The number of the last event that was read. */
export const lastReadOf = (db: Db, { namespace }: DeliveryScope): number =>
  selectState.get(db, namespace)?.readUpTo ?? 0
