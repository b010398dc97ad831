import { isValidVatNumber } from '#common/buyer-vat.ts'
import type { DocumentCompany } from '#common/documents/document-input.ts'
import { sellerVatOf } from '#common/documents/sale-parts.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { reasonForNoVat } from '#main/catalog/index.ts'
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
  !isValidVatNumber(onInvoices(db, requireCompanySummary(db))) && !reasonForNoVat(db)
