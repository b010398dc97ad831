/*
 * Builds the block of labelled rows that stands above the lines of a purchase document. Each value
 * is wrapped for its text direction and then given to a shared row helper. The supplier's details
 * come from the snapshot kept with the purchase; an old purchase without one shows the supplier's
 * name and a note instead.
 */
import { ownDirection, run } from '#common/documents/document-page.ts'
import { type Content, html, joinPresent } from '#common/documents/html.ts'
import { labelledRow, optionalRun, recordName } from '#common/documents/sale-parts.ts'
import { documentTime, type Wording } from '#common/documents/wording.ts'
import type { SafePurchaseSummary } from '#contract/purchases.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { localDayText } from '#main/runtime/index.ts'

export const row = (label: Content, value: Content): Content => labelledRow('pd-row', label, value)
/**
 * A missing time is passed on as it is, so that its row is left out instead of showing an empty
 * day.
 */
export const dayOf = (time: string | null | undefined): Content => time && run(localDayText(time))

/** The rows above the lines. Those without a value are left out, and most labels are Arabic in both languages. */
export function purchaseDetails(purchase: SafePurchaseSummary, { t }: Wording): Content {
  // Only the name falls back to the current supplier. The entry number is tested by its type, so
  // that even 0 would be printed as a number, and a missing one gives a text instead of dropping
  // the row.
  const { supplierSnapshot: snapshot, accountingEntryNumber: entry } = purchase
  return [
    row(t('invoice'), optionalRun(purchase.invoiceNumber) || t('notAvailable')),
    row(t('date'), run(documentTime(purchase.completedAt, 'minute'))),
    row(t('supplier'), ownDirection((snapshot ?? purchase.supplier).name)),
    row('رقم فاتورة المورد', ownDirection(purchase.supplierInvoiceNumber)),
    row('رقم القيد المحاسبي', typeof entry === 'number' ? run(entry) : 'غير مرحل / المحاسبة غير مفعلة'),
    row('تاريخ الفاتورة', dayOf(purchase.invoiceDate)),
    row('تاريخ الاستلام', dayOf(purchase.receivedAt)),
    row('تاريخ الاستحقاق', dayOf(purchase.dueAt)),
    row('الفرع', recordName(purchase.branchName, { t })),
    row('المستودع', recordName(purchase.warehouseName, { t })),
    snapshot && supplierRows(snapshot),
    row('سبب الإرجاع', ownDirection(purchase.returnReason)),
    row('إشعار المورد الدائن', ownDirection(purchase.supplierCreditNoteNumber)),
    !snapshot && html`<div class="pd-small">فاتورة قديمة — بيانات المورد التاريخية غير متاحة</div>`,
    row(t('recordedBy'), ownDirection(purchase.actor.displayName)),
  ]
}

/**
 * Takes the snapshot alone, so later changes to the supplier's card don't alter what an older
 * purchase shows here.
 */
function supplierRows({ supplierNumber, profile, phone, email }: SafeSupplierSummary): Content {
  // The order of the fields is the order in print. Without a profile each is undefined; with only
  // a city and a street, those two are joined by one comma.
  const address = (
    ['country', 'city', 'district', 'street', 'buildingNumber', 'postalCode', 'additionalNumber'] as const
  ).map(field => profile?.[field])
  // Two phone numbers can appear, that of the card and that of the profile, and they aren't
  // compared with each other.
  const contact = [profile?.contactName, phone, profile?.telephone, email]
  return [
    row('رقم المورد', optionalRun(supplierNumber)),
    row('الاسم القانوني', ownDirection(profile?.legalName)),
    row('السجل التجاري', optionalRun(profile?.commercialRegistration)),
    row('الرقم الضريبي', optionalRun(profile?.vatNumber)),
    row('العنوان الوطني', joinPresent(address.map(ownDirection), '، ')),
    row('التواصل', joinPresent(contact.map(ownDirection), ' · ')),
    row('شروط الدفع', ownDirection(profile?.paymentTerms)),
  ]
}
