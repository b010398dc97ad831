/*
 * Turns platform orders into open tickets or completed sales, and keeps an order from being sold
 * twice. Recording an order and settling its ticket both hand a callback to one shared path, which
 * joins a completion that is already running, looks for an invoiced sale, and only then reads what
 * to sell. The sale itself is made by the sale service, after which the link to the order is
 * updated if there was a ticket. Opening a ticket is synchronous and does its lookups and writes
 * in one transaction.
 */
import { fromCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type { CartLineInput } from '#contract/sales.ts'
import { type Db, findRow } from '#main/runtime/index.ts'
import type { PlatformCompletion } from '../completion/check-sale.ts'
import type { SoldNames } from '../completion/sold-names.ts'
import { requireSale, type SaleLine } from '../records/sale-record.ts'
import type { SaleService } from '../sale-service.ts'
import { sales } from '../tables.ts'
import { openTicket } from '../tickets/open-ticket.ts'
import type { OrderLink } from '../tickets/order-link.ts'
import { assertCollectable, orderOfTicket } from '../tickets/resume-ticket.ts'
import type { TicketHolds } from '../tickets/ticket-holds.ts'
import { cashShiftOf } from './cash-shift.ts'
import { awaitsClaim } from './hand-over.ts'
import { findInvoicedSale, findSaleOfOrder, orderMarker } from './order-sale.ts'
import { platformCart } from './platform-lines.ts'
import type { PlatformOrderSaleInput, PlatformSale } from './platform-order.ts'
import { platformActor } from './platform-user.ts'
import { recordedSaleNotes } from './sale-notes.ts'

/**
 * What both ways of completing an order come down to before it is sold. The lines less the
 * discount must come to totalCents, as that is the amount of the single payment.
 */
interface PaidOrder {
  /** Of the order's ticket. */
  readonly saleId: string | undefined
  readonly lines: CartLineInput[]
  /**
   * In the order of the lines, with undefined where the product's own name is used. Absent when a
   * ticket is settled, as its lines refer to the ticket's by their ids.
   */
  readonly names?: SoldNames
  /**
   * In riyals, unlike totalCents.
   */
  readonly saleDiscount: number
  readonly totalCents: number
  readonly paymentMethod: 'cash' | 'card'
  readonly notes: string | null
  readonly audit: PlatformCompletion['audit']
}

/** Sells the orders of the ordering platform at its prices, each of them once. */
export class PlatformSaleService {
  /** The tickets that cashiers are taking money for. */
  readonly holds: TicketHolds
  readonly #db: Db
  readonly #sale: Pick<SaleService, 'complete'>
  readonly #orderLink: OrderLink
  /**
   * By online order id, and only while a completion runs. Afterwards the database answers for the
   * order.
   */
  readonly #running = new Map<string, Promise<PlatformSale>>()

  constructor(db: Db, sale: Pick<SaleService, 'complete'>, orderLink: OrderLink, holds: TicketHolds) {
    this.holds = holds
    this.#db = db
    this.#sale = sale
    this.#orderLink = orderLink
  }

  /** Records an order that was paid or delivered. If a cashier has opened its ticket, that is settled. */
  async completeFromPlatformOrder(
    input: PlatformOrderSaleInput,
    kitchenOrderId?: string,
  ): Promise<PlatformSale> {
    const { onlineOrderId, orderNumber, kind, tableName, totalCents, paymentMethod = 'card' } = input
    assertOrderId(onlineOrderId)
    // The callback runs only if the order isn't invoiced yet, so a repeated call creates no
    // products. It takes the lines from the input even if there is a ticket, whose content is
    // thereby replaced by what the platform says now.
    return this.#completeOnce(onlineOrderId, () => {
      const order = { onlineOrderId, orderNumber, kind, table: tableName }
      return {
        saleId: findSaleOfOrder(this.#db, onlineOrderId)?.id,
        ...this.#db.transaction(tx => platformCart(tx, input)),
        totalCents,
        paymentMethod,
        notes: recordedSaleNotes(input),
        audit: {
          action: 'sale.platform-order',
          newValue: { ...order, kitchenOrderId: kitchenOrderId ?? null, totalCents },
        },
      }
    })
  }

  /** Opens the order's ticket, or finds it, and returns its id. The actor becomes its cashier. */
  suspendFromPlatformOrder(
    input: Omit<PlatformOrderSaleInput, 'paymentMethod'>,
    kitchenOrderId: string,
    actor: AuthenticatedUser,
  ): string {
    const { onlineOrderId: orderId, orderNumber } = input
    assertOrderId(orderId)
    return this.#db.transaction(tx => {
      // Comes before the search for a ticket, so that an order that is already invoiced is refused
      // instead of being opened again.
      if (findInvoicedSale(tx, orderId)) throw refusal(orderMessages.orderAlreadyInvoiced)
      const ticket = findSaleOfOrder(tx, orderId)
      // An existing ticket is returned as it is, even if the items or the actor differ this time.
      if (ticket) return ticket.id
      const cart = platformCart(tx, input)
      const label = `طلب أونلاين #${orderNumber ?? orderId}`
      const order = { orderId, kitchenOrderId }
      const saleId = openTicket(tx, { orderId, ...cart, label, notes: orderMarker(orderId) }, actor)
      // In the same transaction as the ticket, so that neither is stored without the other.
      this.#orderLink.link(tx, saleId, order)
      return saleId
    })
  }

  /** Settles a ticket whose order was delivered before anybody took the money. */
  async completeSuspendedPlatformSale(saleId: string, paymentMethod: 'cash' | 'card'): Promise<PlatformSale> {
    // An unknown sale and one that has no platform order are refused alike.
    const onlineOrderId = findRow(this.#db, sales, saleId)?.platformOrderId
    if (!onlineOrderId) throw refusal(orderMessages.orderAlreadyInvoiced)
    return this.#completeOnce(onlineOrderId, () => {
      // what was handed over is sold whatever the platform says by now
      if (!awaitsClaim(this.#db, onlineOrderId)) assertCollectable(orderOfTicket(this.#db, saleId))
      // a ticket's lines have no discounts of their own
      const { lines, totalCents, discountCents, notes } = requireSale(this.#db, saleId)
      // The amount to pay is the ticket's own total, so later changes on the platform don't alter
      // it.
      return {
        saleId,
        totalCents,
        paymentMethod,
        notes,
        lines: lines.toSorted((a, b) => a.seq - b.seq).map(storedLine),
        saleDiscount: fromCents(discountCents),
        audit: {
          action: 'sale.platform-order-auto-collect',
          newValue: { onlineOrderId, paymentMethod, source: 'auto-collect-on-delivery' },
        },
      }
    })
  }

  /** Whoever asks for the same order meanwhile gets the same sale. */
  async #completeOnce(onlineOrderId: string, read: () => PaidOrder): Promise<PlatformSale> {
    const running = this.#running.get(onlineOrderId)
    // The input of the call that joins is not read. If the running completion fails, this call
    // fails with the same error.
    if (running) return { saleId: (await running).saleId, created: false }
    const completion = this.#complete(onlineOrderId, read)
    // There is no await between the lookup above and this line, so two calls can't both start a
    // completion.
    this.#running.set(onlineOrderId, completion)
    try {
      return await completion
    } finally {
      // Also after a failure, so that the order can be tried again.
      this.#running.delete(onlineOrderId)
    }
  }

  async #complete(onlineOrderId: string, read: () => PaidOrder): Promise<PlatformSale> {
    const earlier = findInvoicedSale(this.#db, onlineOrderId)
    if (earlier) return { saleId: earlier, created: false }
    // Awaited before read() is called, so that the order and its ticket are read as they are after
    // the wait.
    const actor = await platformActor(this.#db)
    try {
      // The await must stay inside the try, or the catch below would miss a sale that is refused
      // later on.
      return { saleId: await this.#sell(onlineOrderId, read(), actor), created: true }
    } catch (failure) {
      // the register may have completed the ticket meanwhile
      const faster = findInvoicedSale(this.#db, onlineOrderId)
      if (faster) return { saleId: faster, created: false }
      throw failure
    }
  }

  async #sell(onlineOrderId: string, order: PaidOrder, actor: AuthenticatedUser): Promise<string> {
    const { saleId, lines, names, saleDiscount, totalCents, paymentMethod, notes, audit } = order
    // The marker puts 13 characters before the id, so an id of more than 107 loses its end here.
    // The whole id is kept in platformOrderId.
    const reference = orderMarker(onlineOrderId).slice(0, 120)
    // The sale type is "cash" for card payments too, as the method belongs to the payment. A shift
    // is looked up only for cash.
    const { sale } = await this.#sale.complete(
      {
        saleId,
        saleType: 'cash',
        lines,
        saleDiscount,
        notes,
        payments: [{ method: paymentMethod, amount: fromCents(totalCents), reference }],
      },
      actor,
      {
        platformOrderId: onlineOrderId,
        cashShiftId: paymentMethod === 'cash' ? cashShiftOf(this.#db, onlineOrderId) : null,
        ...(names && { names }),
        audit,
      },
    )
    if (saleId) this.#db.transaction(tx => this.#orderLink.soldAsOrdered(tx, saleId))
    return sale.id
  }
}

function assertOrderId(onlineOrderId: string): void {
  // Without whitespace, the id stays a single word in the marker that is written into the notes.
  if (!/^\S{1,128}$/.test(onlineOrderId)) throw refusal(orderMessages.platformOrderId)
}

/** A ticket's line as its cart had it: the platform's additions are free texts without a price. */
const storedLine = ({
  id,
  productId,
  quantity,
  unitPriceCents,
  modifiers: [addition],
}: SaleLine): CartLineInput => ({
  ticketLineId: id,
  productId,
  quantity,
  unitPrice: fromCents(unitPriceCents),
  discount: 0,
  modifiers: [],
  ...(addition && { manualAddition: addition.nameSnapshot }),
})
