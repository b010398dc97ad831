import { and, eq, sql } from 'drizzle-orm'
import { toCents } from '#common/decimal.ts'
import { plainText } from '#common/plain-text.ts'
import { sumOf } from '#common/sum-of.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import type { CompletePurchaseInput } from '#contract/purchases.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { findRow, prepared, type Reader, type Slot, storableDate } from '#main/runtime/index.ts'
import { mapSafeSupplier } from '../suppliers/supplier-record.ts'
import { purchases, suppliers } from '../tables.ts'
import { keepsGoods } from './keeps-goods.ts'
import type { PricedPurchase } from './price-purchase.ts'

// What a purchase needs of its supplier, and what the supplier's card allows.

const DAY_MS = 86_400_000

const selectByName = prepared((db, name: Slot<string>) =>
  db.select().from(suppliers).where(eq(suppliers.name, name)).orderBy(suppliers.seq),
)

/** The active supplier that the request names, as the purchase keeps it in its snapshot. */
export function resolveSupplier(
  db: Reader,
  { supplierId, supplierName = '' }: CompletePurchaseInput,
): SafeSupplierSummary {
  const supplier = supplierId ? findRow(db, suppliers, supplierId) : selectByName.get(db, supplierName)
  if (supplier?.isActive) return mapSafeSupplier(supplier)
  throw supplierId
    ? notFound(procurementMessages.selectedSupplierNotFound)
    : refusal(procurementMessages.supplierCardMissing)
}

/** The number is given and compared as `plainText`: "I-1", "i-1" and "I-١" are one. */
const selectWithInvoiceNumber = prepared((db, supplierId: Slot<string>, number: Slot<string>) => {
  const isSame = sql`plain_text(${purchases.supplierInvoiceNumber}) = ${number}`
  return db
    .select({ seq: purchases.seq })
    .from(purchases)
    .where(and(eq(purchases.supplierId, supplierId), isSame, keepsGoods))
})

export function assertSupplierTerms(
  db: Reader,
  { id, profile, balance }: SafeSupplierSummary,
  { amounts, lines, dueCents }: PricedPurchase,
  supplierInvoiceNumber: string | null,
): void {
  if (profile?.vatStatus === 'unregistered' && amounts.additionalTaxCents > 0)
    throw refusal(procurementMessages.taxOfUnregisteredSupplier)

  const claimedCents = amounts.additionalRecoverableTaxCents + sumOf(lines, line => line.recoverableTaxCents)
  const isTaxInvoice =
    profile?.vatStatus === 'registered' && profile.country === 'SA' && supplierInvoiceNumber
  if (claimedCents > 0 && !isTaxInvoice) throw refusal(procurementMessages.taxNotRecoverable)

  // a purchase that is paid in full takes no credit, even where the balance is above the limit already
  const limit = profile?.creditLimit ?? null
  if (dueCents > 0 && limit !== null && toCents(balance) + dueCents > toCents(limit))
    throw refusal(procurementMessages.creditLimitExceeded)

  if (supplierInvoiceNumber && selectWithInvoiceNumber.get(db, id, plainText(supplierInvoiceNumber)))
    throw refusal(procurementMessages.supplierInvoiceTaken)
}

/** Absent dates are those of the completion; an absent due date follows from the supplier's due days. */
export function purchaseDates(input: CompletePurchaseInput, { profile }: SafeSupplierSummary, now: string) {
  const invoiceDate = storable(input.invoiceDate ?? now)
  const byTerms = profile?.dueDays ? Date.parse(invoiceDate) + profile.dueDays * DAY_MS : null
  const due = input.dueAt ?? byTerms
  const dueAt = due === null ? null : storable(due)
  if (dueAt !== null && dueAt < invoiceDate) throw invalidDates()
  return { invoiceDate, receivedAt: storable(input.receivedAt ?? now), dueAt }
}

const invalidDates = () => refusal(procurementMessages.purchaseDatesInvalid)

// a request may leave out the seconds, and stored times must compare as text
function storable(time: string | number): string {
  const date = storableDate(new Date(time))
  if (!date) throw invalidDates()
  return date.toISOString()
}
