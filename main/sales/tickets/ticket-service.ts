/*
 * Lists, holds and cancels the tickets of the registers. Whether a ticket can still be sold is
 * read from the database, while the holds live in a `TicketHolds` object that the platform's sales
 * share. Cancelling runs in one transaction, and holding writes nothing to the database.
 */
import { and, desc, eq } from 'drizzle-orm'
import { fromCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import type { HeldTicket, HoldTicketInput, SuspendedSaleSummary } from '#contract/sales.ts'
import type { Db } from '#main/runtime/index.ts'
import { mapSafeSale } from '../records/safe-sale.ts'
import { requireSale, type SaleRecord, withDetails } from '../records/sale-record.ts'
import { sales } from '../tables.ts'
import { cancelTicket } from './cancel-ticket.ts'
import type { OrderLink } from './order-link.ts'
import { ticketEnd } from './ticket-end.ts'
import type { TicketHolds } from './ticket-holds.ts'

/** Tickets are suspended sales: priced, but without number, payment or stock movement. */
export class TicketService {
  readonly #db: Db
  readonly #orderLink: OrderLink
  readonly #holds: TicketHolds

  constructor(db: Db, orderLink: OrderLink, holds: TicketHolds) {
    this.#db = db
    this.#orderLink = orderLink
    this.#holds = holds
  }

  listSuspended(actor: AuthenticatedUser): SuspendedSaleSummary[] {
    // `and` skips an undefined condition, so whoever has `sales.manage` sees the tickets of all
    // cashiers, and others just their own.
    const own = actor.permissions.includes('sales.manage') ? undefined : eq(sales.cashierUserId, actor.id)
    return this.#db
      .select()
      .from(sales)
      .where(and(eq(sales.status, 'suspended'), own))
      .orderBy(desc(sales.updatedAt), desc(sales.seq))
      .all()
      .map(ticket => mapSuspendedSale(withDetails(this.#db, ticket)))
  }

  /** Keeps what a register has open from being collected elsewhere, and tells it when that can no longer be sold. */
  hold(input: HoldTicketInput): HeldTicket {
    // The hold is noted before the ticket is looked at, so even one that has ended is held until
    // the register reports another ticket or null, or the hold lapses.
    this.#holds.note(input)
    return { end: input.saleId === null ? null : ticketEnd(this.#db, input.saleId) }
  }

  cancel(id: string, actor: AuthenticatedUser): SafeSaleSummary {
    // The status is read in the transaction that cancels, so a ticket that has been completed or
    // cancelled already is refused and nothing is written.
    return this.#db.transaction(tx => {
      const ticket = requireSale(tx, id)
      if (ticket.status !== 'suspended') throw refusal(saleMessages.ticketNotCancellable)
      // The row isn't read again: the new status and time are laid over the ticket as it was
      // before.
      return mapSafeSale({ ...ticket, ...cancelTicket(tx, id, actor, this.#orderLink) })
    })
  }
}

const mapSuspendedSale = (ticket: SaleRecord): SuspendedSaleSummary => ({
  id: ticket.id,
  label: ticket.suspendedLabel,
  saleType: ticket.saleType,
  customer: ticket.customer && { id: ticket.customer.id, name: ticket.customer.name },
  total: fromCents(ticket.totalCents),
  lineCount: ticket.lines.length,
  createdAt: ticket.createdAt,
  updatedAt: ticket.updatedAt,
})
