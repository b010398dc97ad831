import type { Tx } from '#main/runtime/index.ts'

interface OrderOfTicket {
  readonly orderId: string
  readonly kitchenOrderId: string
}

/** What online ordering and the kitchen write for a ticket. They stand above sales, so assembly hands it in. */
export interface OrderLink {
  /** Lets the kitchen and the order's delivery know of its ticket. */
  readonly link: (tx: Tx, saleId: string, order: OrderOfTicket) => void
  /** A cancelled ticket gives its order up, which can then be opened or paid as if there had been none. */
  readonly release: (tx: Tx, saleId: string) => void
  /** The ticket was settled as the customer ordered it: no cashier has added anything. */
  readonly soldAsOrdered: (tx: Tx, saleId: string) => void
}
