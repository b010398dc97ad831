/** These texts of the product form are Arabic in both languages of the screens. */
export const formTexts = {
  sku: 'الرمز (SKU)',
  skuExample: 'مثال: PRD-001',
  skuHint: 'أحرف إنجليزية وأرقام فقط',
  name: 'الاسم',
  nameExample: 'اسم المنتج',
  trackExpiry: 'له تاريخ صلاحية',
  trackExpiryHint:
    'تاريخ الانتهاء يصبح إلزاميًا عند الشراء والاستلام، ويظهر في تنبيهات «قريب الانتهاء» و«منتهي الصلاحية».',
  automaticFields: 'الحقول الأخرى تُضبط تلقائيا. الرمز يُستخدم كباركود إذا لم تحدد باركود.',
  saving: 'جاري الحفظ...',
}

/**
 * Unlike formTexts, this has a wording for each language, so the form passes it through t before
 * using it as the placeholder of the Arabic name. It tells what that name is for, since the field
 * is not marked as required: a blank Arabic name is no reason for refusal, and the request then
 * carries no nameAr at all.
 */
export const nameArPurpose = {
  en: 'For Arabic screens, receipts and invoices',
  ar: 'للشاشات والإيصالات والفواتير العربية',
}

/** What the product form refuses before anything is sent. */
export const productFormFaults = {
  skuMissing: {
    wording: 'ar',
    en: 'Enter a SKU of letters and digits.',
    ar: 'الرمز (SKU) مطلوب ويجب أن يكون أحرف/أرقام فقط',
  },
  skuSigns: {
    wording: 'ar',
    en: 'A SKU takes only English letters, digits and the signs . _ -',
    ar: 'الرمز يجب أن يكون أحرف إنجليزية/أرقام/ . _ - فقط',
  },
  nameMissing: { wording: 'ar', en: 'Enter a name.', ar: 'الاسم مطلوب' },
  priceInvalid: { wording: 'ar', en: 'The price is not valid.', ar: 'السعر غير صالح' },
  unitMissing: {
    wording: 'ar',
    en: 'There is no default unit. Create a unit first.',
    ar: 'لا توجد وحدة افتراضية — أنشئ وحدة أولا',
  },
} as const
