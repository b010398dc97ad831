import { and, eq, sql } from 'drizzle-orm'
import { isValidVatNumber } from '#common/buyer-vat.ts'
import type { DocumentCompany } from '#common/documents/document-input.ts'
import { sellerVatOf } from '#common/documents/sale-parts.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { products } from '#main/catalog/tables.ts'
import type { Reader } from '#main/runtime/index.ts'
import { withRegisteredSeller } from '../assembly/registered-seller.ts'
import { requireCompanySummary } from './records.ts'

const onInvoices = (db: Reader, company: DocumentCompany) => sellerVatOf(withRegisteredSeller(db, company))

/** A wrong number that is stored already keeps no other detail from being saved: the till still asks for it. */
export function checkVatNumber(db: Reader, changed: DocumentCompany): void {
  const number = onInvoices(db, changed)
  if (!number || isValidVatNumber(number) || number === onInvoices(db, requireCompanySummary(db))) return
  throw refusal(changed.vatNumber ? formMessages.vatNumber : printingMessages.taxIdWrong)
}

/** Whether the shop charges VAT, and its invoices have no valid VAT number. */
export const lacksVatNumber = (db: Reader): boolean =>
  !isValidVatNumber(onInvoices(db, requireCompanySummary(db))) && chargesVat(db)

/** A shop that sells nothing yet will: each product is taxed until its category says otherwise. */
function chargesVat(db: Reader): boolean {
  const { isActive, itemKind, taxCategory } = products
  const isSold = and(eq(isActive, true), eq(itemKind, 'sale'))
  const any = (condition = isSold) =>
    db.select({ one: sql`1` }).from(products).where(condition).limit(1).get()
  return Boolean(any(and(isSold, eq(taxCategory, 'S'))) || !any())
}
