import { type Db, recordError } from '#main/runtime/index.ts'
import { claimOrder, hasClaim } from './claim-order.ts'
import { findDelivered } from './delivered-orders.ts'
import { ConnectionLost } from './delivery-server.ts'
import type { DeviceSession } from './device-session.ts'
import { codeOf, safeError } from './failure-code.ts'
import { beginTry, dueInvoices, endTry, type WaitingInvoice } from './invoice-outbox.ts'
import { invoiceEvent } from './invoice-receipt.ts'

/** Tells the platform of new invoices. What fails is tried again later; only a lost connection ends the work. */
export async function reportInvoices(db: Db, session: DeviceSession): Promise<void> {
  for (const invoice of dueInvoices(db, session.scope)) {
    session.signal.throwIfAborted()
    try {
      await reportInvoice(db, session, invoice)
      endTry(db, invoice)
    } catch (failure) {
      session.signal.throwIfAborted()
      if (!codeOf(failure)) recordError('hybrid-orders', failure)
      endTry(db, invoice, safeError(failure))
      if (failure instanceof ConnectionLost) throw failure
    }
  }
}

async function reportInvoice(db: Db, session: DeviceSession, invoice: WaitingInvoice): Promise<void> {
  let order = findDelivered(db, session.scope, invoice.orderId)
  // its sale was made while the orders were polled, or the claim has ended since
  if (order && (!hasClaim(order) || invoice.attemptCount > 0)) {
    const claimed = await claimOrder(db, session, order, { soldAs: order.saleId })
    if (claimed.isGivenUp) return // nobody there waits for its invoice
    order = claimed.order
  }
  const event = invoiceEvent(db, invoice, order)
  beginTry(db, invoice)
  await session.push(event)
}
