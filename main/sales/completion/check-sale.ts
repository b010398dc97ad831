import { computeInvoiceKind, isValidVatNumber } from '#common/buyer-vat.ts'
import type { CartTotals } from '#common/cart-totals.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { CompleteSaleInput, InvoiceKind } from '#contract/sales.ts'
import type { Change } from '#main/access/index.ts'
import { resolveShiftForSale } from '#main/cashdesk/index.ts'
import { findRow, type Reader, type Tx } from '#main/runtime/index.ts'
import type { Customer } from '../customers/customer-record.ts'
import { shiftOfPlatformSale } from '../platform/cash-shift.ts'
import { customers, sales } from '../tables.ts'
import { assertResumable, ticketLines } from '../tickets/resume-ticket.ts'
import { assertActiveCashier } from './active-cashier.ts'
import { type PaidAmounts, paidAmounts } from './paid-amounts.ts'
import { resolveSalePricing } from './sale-pricing.ts'
import { namesOnTicket, type SoldNames, withNames } from './sold-names.ts'

/** Given when online ordering completes a sale, and never by a request. */
export interface PlatformCompletion {
  /** Stored on a new sale; a ticket keeps its own. */
  readonly platformOrderId?: string
  /** The shift that took the cash. If it has ended without expecting that, the sale belongs to none. */
  readonly cashShiftId?: string | null
  /** Absent for a ticket that is sold as it stands. */
  readonly names?: SoldNames
  /** An audit record beside those of every sale. */
  readonly audit?: Pick<Change, 'action' | 'newValue'>
}

export interface SaleRequest {
  readonly input: CompleteSaleInput
  readonly actor: AuthenticatedUser
  readonly platform?: PlatformCompletion
}

export interface CheckedSale {
  readonly shiftId: string | null
  readonly totals: CartTotals
  readonly customer: Customer | undefined
  readonly paid: PaidAmounts
  readonly invoiceKind: InvoiceKind
}

/** Every rule that can refuse a sale, in the order in which the cashier hears of them. */
export function checkSale(tx: Tx, { input, actor, platform }: SaleRequest): CheckedSale {
  assertActiveCashier(tx, actor)
  const shiftId = platform ? shiftOfPlatformSale(tx, platform) : resolveShiftForSale(tx, actor)
  const ticket = input.saleId ? ticketLines.all(tx, input.saleId) : []
  const saleDiscountCents = (input.saleId && findRow(tx, sales, input.saleId)?.discountCents) || 0
  const priced = resolveSalePricing(tx, actor, input, { prices: ticket, saleDiscountCents })
  const totals = withNames(priced, platform?.names ?? namesOnTicket(input.lines, ticket))
  const customer = activeCustomer(tx, input.customerId)
  const paid = paidAmounts(input, totals.totalCents)
  if (input.saleType === 'credit') assertCredit(customer, paid)
  const invoiceKind = invoiceKindFor(customer, input.kindOverride)
  if (input.saleType === 'cash' && paid.unpaidCents > 0) throw refusal(saleMessages.paymentBelowTotal)
  if (input.saleId) assertResumable(tx, input.saleId, { atRegister: !platform })
  return { shiftId, totals, customer, paid, invoiceKind }
}

/** A customer who is missing or disabled doesn't stop a cash sale: it goes on without one. */
function activeCustomer(db: Reader, customerId: string | null | undefined): Customer | undefined {
  const customer = customerId ? findRow(db, customers, customerId) : undefined
  return customer?.isActive ? customer : undefined
}

function assertCredit(
  customer: Customer | undefined,
  { payments, unpaidCents: onAccountCents }: PaidAmounts,
): void {
  if (!customer) throw refusal(saleMessages.creditWithoutCustomer)
  // the customer would owe what the terminal has charged
  if (
    onAccountCents > 0 &&
    payments.some(({ method, amountCents }) => method === 'card' && amountCents === 0)
  )
    throw refusal(saleMessages.nothingByCard)
  const { creditLimitCents, balanceCents } = customer
  // a sale that is paid in full adds no debt, even for a customer who is over the limit already
  if (onAccountCents > 0 && creditLimitCents > 0 && balanceCents + onAccountCents > creditLimitCents)
    throw refusal(saleMessages.creditLimit)
}

function invoiceKindFor(customer: Customer | undefined, kindOverride: InvoiceKind | undefined): InvoiceKind {
  const buyerVatNumber = customer?.vatNumber
  const kind = kindOverride ?? computeInvoiceKind({ buyerVatNumber })
  if (kind === 'standard' && !isValidVatNumber(buyerVatNumber))
    throw refusal(saleMessages.standardWithoutVatNumber)
  return kind
}
