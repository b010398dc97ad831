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
  skuMissing: 'الرمز (SKU) مطلوب ويجب أن يكون أحرف/أرقام فقط',
  skuSigns: 'الرمز يجب أن يكون أحرف إنجليزية/أرقام/ . _ - فقط',
  nameMissing: 'الاسم مطلوب',
  priceInvalid: 'السعر غير صالح',
  unitMissing: 'لا توجد وحدة افتراضية — أنشئ وحدة أولا',
}
