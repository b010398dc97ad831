import { and, eq } from 'drizzle-orm'
import { computeInvoiceKind, isValidVatNumber } from '#common/buyer-vat.ts'
import type { CartTotals } from '#common/cart-totals.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages, withDetail } from '#contract/form-messages.ts'
import type { CompleteSaleInput, InvoiceKind } from '#contract/sales.ts'
import { users } from '#main/access/tables.ts'
import { resolveShiftForSale } from '#main/cashdesk/index.ts'
import { findRow, prepared, type Reader, type Slot, type Tx } from '#main/runtime/index.ts'
import type { Customer } from '../customers/customer-record.ts'
import { customers } from '../tables.ts'
import { assertResumable } from '../tickets/resume-ticket.ts'
import { resolveSalePricing } from './sale-pricing.ts'
import { type Settlement, settle } from './settlement.ts'

/** Given when online ordering completes a sale, and never by a request. */
export interface PlatformCompletion {
  /** Stored on a new sale; a ticket keeps its own. */
  readonly platformOrderId?: string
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
  readonly settlement: Settlement
  readonly invoiceKind: InvoiceKind
}

/** Every rule that can refuse a sale, in the order in which the cashier hears of them. */
export function checkSale(tx: Tx, { input, actor, platform }: SaleRequest): CheckedSale {
  assertActiveCashier(tx, actor)
  const shiftId = resolveShiftForSale(tx, actor)
  const totals = resolveSalePricing(tx, actor, input)
  const customer = activeCustomer(tx, input.customerId)
  const settlement = settle(input, totals.totalCents)
  if (input.saleType === 'credit') assertCredit(customer, settlement.unpaidCents)
  const invoiceKind = invoiceKindFor(customer, input.kindOverride)
  if (input.saleType === 'cash' && settlement.unpaidCents > 0)
    throw refusal(formMessages.paymentBelowTotal.en)
  if (input.saleId) assertResumable(tx, input.saleId, { atRegister: !platform })
  return { shiftId, totals, customer, settlement, invoiceKind }
}

const selectActiveUser = prepared((db, id: Slot<string>) =>
  db
    .select({ id: users.id })
    .from(users)
    .where(and(eq(users.id, id), eq(users.isActive, true))),
)

/** Also refuses the system user, who has no row that a sale could name. */
function assertActiveCashier(db: Reader, { id }: AuthenticatedUser): void {
  if (!selectActiveUser.get(db, id)) throw refusal(withDetail(formMessages.cashierInvalid.en, id))
}

/** A customer who is missing or disabled doesn't stop a cash sale: it goes on without one. */
function activeCustomer(db: Reader, customerId: string | null | undefined): Customer | undefined {
  const customer = customerId ? findRow(db, customers, customerId) : undefined
  return customer?.isActive ? customer : undefined
}

function assertCredit(customer: Customer | undefined, onAccountCents: number): void {
  if (!customer) throw refusal(formMessages.creditWithoutCustomer.en)
  const { creditLimitCents, balanceCents } = customer
  // a sale that is paid in full adds no debt, even for a customer who is over the limit already
  if (onAccountCents > 0 && creditLimitCents > 0 && balanceCents + onAccountCents > creditLimitCents)
    throw refusal(formMessages.creditLimit.en)
}

function invoiceKindFor(customer: Customer | undefined, kindOverride: InvoiceKind | undefined): InvoiceKind {
  const buyerVatNumber = customer?.vatNumber
  const kind = kindOverride ?? computeInvoiceKind({ buyerVatNumber })
  if (kind === 'standard' && !isValidVatNumber(buyerVatNumber))
    throw refusal(formMessages.standardWithoutVatNumber.en)
  return kind
}
