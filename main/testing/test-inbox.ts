/*
 * Inserts an inbox row whose order id derives from the kitchen order: "k1" gives "online-k1". The
 * given fields are spread last, so they override any default, including that id and the serialised
 * payload.
 */
import { onlineOrderInbox } from '#main/online/tables.ts'
import { insertRow, type Tx } from '#main/runtime/index.ts'

export type InboxFields = Partial<typeof onlineOrderInbox.$inferInsert>

/** The online order of a kitchen order: unpaid, and claimed by this device. */
export const insertInboxRow = (
  tx: Tx,
  kitchenOrderId: string,
  payload: object,
  fields: InboxFields = {},
): void =>
  insertRow(tx, onlineOrderInbox, {
    namespace: 'here',
    tenantId: 't',
    branchId: 'b',
    deviceId: 'd',
    orderId: `online-${kitchenOrderId}`,
    eventSeq: 1,
    kitchenOrderId,
    remoteStatus: 'ready',
    paymentStatus: 'unpaid',
    state: 'CLAIMED',
    claimToken: 'c',
    payloadJson: JSON.stringify(payload),
    ...fields,
  })
