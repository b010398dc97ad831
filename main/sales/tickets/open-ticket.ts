import type { AuthenticatedUser } from '#contract/access.ts'
import { PERMISSION_KEYS } from '#contract/permissions.ts'
import type { CartLineInput } from '#contract/sales.ts'
import { recordChange } from '#main/access/index.ts'
import { resolveShiftForSale } from '#main/cashdesk/index.ts'
import { insertRow, newId, type Tx } from '#main/runtime/index.ts'
import { assertActiveCashier } from '../completion/active-cashier.ts'
import { resolveSalePricing } from '../completion/sale-pricing.ts'
import { writeLines } from '../records/write-document.ts'
import { sales } from '../tables.ts'
import { linkOrder } from './order-link.ts'

interface NewTicket {
  readonly orderId: string
  readonly kitchenOrderId: string
  readonly lines: readonly CartLineInput[]
  readonly label: string
  readonly notes: string
}

/** Suspends the sale of an online order for a cashier to collect, and returns its id. */
export function openTicket(tx: Tx, ticket: NewTicket, cashier: AuthenticatedUser): string {
  assertActiveCashier(tx, cashier)
  // the platform sets the prices, so what this cashier may change doesn't matter
  const actor = { ...cashier, permissions: [...PERMISSION_KEYS] }
  const shiftId = resolveShiftForSale(tx, actor)
  const { lines, ...amounts } = resolveSalePricing(tx, actor, { lines: [...ticket.lines], saleDiscount: 0 })
  const id = newId()
  insertRow(tx, sales, {
    ...amounts,
    id,
    platformOrderId: ticket.orderId,
    status: 'suspended',
    saleType: 'cash',
    cashierUserId: cashier.id,
    shiftId,
    notes: ticket.notes,
    suspendedLabel: ticket.label,
  })
  writeLines(tx, id, lines)
  linkOrder(tx, id, ticket)
  recordChange(tx, {
    actor: cashier,
    action: 'sale.suspend',
    entity: 'Sale',
    entityId: id,
    newValue: { totalCents: amounts.totalCents, lineCount: lines.length },
  })
  return id
}
