import type { Db } from '#main/runtime/index.ts'
import { CorrectionService } from './corrections/correction-service.ts'
import { CustomerService } from './customers/customer-service.ts'
import { InvoiceService } from './invoices/invoice-service.ts'
import { PlatformSaleService } from './platform/platform-sale-service.ts'
import { type ProcessSaleForZatca, processZatcaBestEffort } from './records/e-invoice-hand-off.ts'
import { ReturnsService } from './returns/returns-service.ts'
import { type GetBusinessTrack, SaleService } from './sale-service.ts'
import type { OrderLink } from './tickets/order-link.ts'
import { TicketHolds } from './tickets/ticket-holds.ts'
import { TicketService } from './tickets/ticket-service.ts'

export interface SalesOptions {
  /** Absent, or without an answer: the branch's layout decides how a sale's documents look. */
  readonly getBusinessTrack?: GetBusinessTrack
  /** Absent: no e-invoice is issued. */
  readonly processSaleForZatca?: ProcessSaleForZatca
  /** A register has let go of a ticket, whose order may have been handed over meanwhile. */
  readonly onTicketReleased?: () => void
}

export type SalesServices = ReturnType<typeof createSalesServices>

export function createSalesServices(
  db: Db,
  orderLink: OrderLink,
  { getBusinessTrack, processSaleForZatca, onTicketReleased }: SalesOptions,
) {
  const handOff = processZatcaBestEffort(processSaleForZatca)
  const sale = new SaleService(db, handOff, getBusinessTrack)
  const holds = new TicketHolds(onTicketReleased)
  const corrections = new CorrectionService(db, handOff)
  return {
    sale,
    platform: new PlatformSaleService(db, sale, orderLink, holds),
    tickets: new TicketService(db, orderLink, holds),
    corrections,
    returns: new ReturnsService(db, corrections),
    invoices: new InvoiceService(db),
    customer: new CustomerService(db),
  }
}
