export { assertActiveCashier } from './completion/active-cashier.ts'
export { accountStatement, type StatementPosition, type StatementRow } from './customers/account-statement.ts'
export { debtChangeCents } from './customers/customer-documents.ts'
export { selectCustomerFigures } from './customers/customer-figures.ts'
export { salesHandlers } from './handlers.ts'
export { findInvoiceIds } from './invoices/find-invoices.ts'
export { awaitsClaim, findHandOver, type HandOver } from './platform/hand-over.ts'
export { findInvoicedSale, findSaleOfOrder } from './platform/order-sale.ts'
export { owedAmount } from './platform/owed-amount.ts'
export { countAsPaidOnline } from './platform/paid-online.ts'
export type { PlatformOrderSaleInput, PlatformSale } from './platform/platform-order.ts'
export type { PlatformSaleService } from './platform/platform-sale-service.ts'
export { PlatformUserDisabled } from './platform/platform-user.ts'
export { insertLostSale } from './records/lost-sale.ts'
export { requireSale, type SaleLine, type SaleRecord } from './records/sale-record.ts'
export { resolveEffectiveTemplateLayout } from './records/template-layout.ts'
export type { GetBusinessTrack } from './sale-service.ts'
export {
  createSalesServices,
  createSalesServices as createPhase4Services,
  type SalesOptions,
  type SalesServices,
} from './services.ts'
export { cancelTicket } from './tickets/cancel-ticket.ts'
export type { OrderLink } from './tickets/order-link.ts'
export { isTaken } from './tickets/resume-ticket.ts'
export { registerSuspendRefusal } from './tickets/suspend-refusal.ts'
