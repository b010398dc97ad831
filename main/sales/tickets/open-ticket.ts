/*
 * Prices an online order and stores it as a suspended sale, all in the caller's transaction, so a
 * failure that rolls it back leaves no part of a ticket. The cashier is checked before anything is
 * written. The sale's row and its lines share the id generated here, and the audit record takes
 * its total and line count from the same priced cart. Telling the kitchen and the delivery of the
 * ticket isn't done here.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CartLineInput } from '#contract/sales.ts'
import { recordChange } from '#main/access/index.ts'
import { openShiftIdOf } from '#main/cashdesk/index.ts'
import { insertRow, newId, type Tx } from '#main/runtime/index.ts'
import { assertActiveCashier } from '../completion/active-cashier.ts'
import { resolveSalePricing } from '../completion/sale-pricing.ts'
import { type SoldNames, withNames } from '../completion/sold-names.ts'
import { writeLines } from '../records/write-document.ts'
import { sales } from '../tables.ts'

interface NewTicket {
  readonly orderId: string
  readonly lines: readonly CartLineInput[]
  readonly names: SoldNames
  /** The platform's, whatever the cashier may give. */
  readonly saleDiscount: number
  readonly label: string
  readonly notes: string
}

/** Suspends the sale of an online order for a cashier to collect, and returns its id. */
export function openTicket(tx: Tx, ticket: NewTicket, cashier: AuthenticatedUser): string {
  assertActiveCashier(tx, cashier)
  const cart = { lines: [...ticket.lines], saleDiscount: ticket.saleDiscount }
  const priced = resolveSalePricing(tx, cashier, cart, 'as the platform says')
  // The lines go to their own table, so they are split off before the other fields are spread into
  // the sale's row.
  const { lines, ...amounts } = withNames(priced, ticket.names)
  const id = newId()
  insertRow(tx, sales, {
    ...amounts,
    id,
    platformOrderId: ticket.orderId,
    status: 'suspended',
    saleType: 'cash',
    cashierUserId: cashier.id,
    // needs no shift: no money is taken yet
    shiftId: openShiftIdOf(tx, cashier) ?? null,
    notes: ticket.notes,
    suspendedLabel: ticket.label,
  })
  writeLines(tx, id, lines)
  recordChange(tx, {
    actor: cashier,
    action: 'sale.suspend',
    entity: 'Sale',
    entityId: id,
    newValue: { totalCents: amounts.totalCents, lineCount: lines.length },
  })
  return id
}
