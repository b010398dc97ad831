/*
 * Turns a supplier record into Arabic text for display: a list of captioned facts, and a sentence
 * about its payables account. Both accept a supplier whose optional parts are absent.
 */
import type { SafeSupplierSummary } from '#contract/suppliers.ts'

/** What is on record of a supplier, as captions and texts. */
export function identityOf(supplier: SafeSupplierSummary): [caption: string, text: string][] {
  const { profile } = supplier
  // The order of the keys is the order on screen, since Object.entries keeps it for keys like
  // these.
  const facts = {
    'رقم المورد': supplier.supplierNumber,
    'الاسم التجاري': supplier.name,
    'الاسم القانوني': profile?.legalName,
    'نوع المنشأة': profile?.entityType,
    'السجل التجاري': profile?.commercialRegistration,
    'التسجيل الضريبي': profile?.vatStatus,
    'الرقم الضريبي': profile?.vatNumber,
    الدولة: profile?.country,
    المدينة: profile?.city,
    الحي: profile?.district,
    الشارع: profile?.street,
    المبنى: profile?.buildingNumber,
    'الرمز البريدي': profile?.postalCode,
    'الرقم الإضافي': profile?.additionalNumber,
    المسؤول: profile?.contactName,
    الجوال: supplier.phone,
    الهاتف: profile?.telephone,
    'البريد الإلكتروني': supplier.email,
    'شروط الدفع': profile?.paymentTerms,
    'أيام الاستحقاق': profile?.dueDays,
    'حد الائتمان': profile?.creditLimit,
    ملاحظات: profile?.notes,
  }
  // The number becomes text before the test for emptiness, so 0 gives "0" and stays, while null,
  // undefined and an empty text become "unspecified" in Arabic.
  return Object.entries(facts).map(([caption, value]) => [caption, String(value ?? '') || 'غير محدد'])
}

/** Only a supplier's detail carries the account's code and name. */
export function payablesNote({ payablesAccount }: SafeSupplierSummary): string {
  // The code "2100" adds ": 2100 — " and the name; without an account the sentence simply runs on.
  const account = payablesAccount ? `: ${payablesAccount.code} — ${payablesAccount.name}` : ''
  return `حساب ذمم الموردين في دفتر الأستاذ الحالي${account}؛ يُطابق كشف المورد على مستوى الحركات.`
}
