/** What products and their categories, brands and units refuse. */
export const catalogMessages = {
  skuTaken: { en: 'That SKU is already in use.', ar: 'رمز المنتج مستخدم لمنتج آخر.' },
  barcodeTaken: {
    en: 'Barcode {detail} is already assigned to another product.',
    ar: 'الباركود {detail} مستخدم لمنتج آخر.',
  },
  productNotFound: { en: 'The requested product was not found.', ar: 'المنتج غير موجود.' },
  // the detail says in English what has the name, so the Arabic does without it
  nameTaken: { en: 'That {detail} name is already in use.', ar: 'هذا الاسم مستخدم بالفعل.' },
  unitSymbolTaken: { en: 'That unit symbol is already in use.', ar: 'رمز الوحدة مستخدم لوحدة أخرى.' },
  selectedCategoryNotFound: {
    en: 'The selected category was not found.',
    ar: 'الفئة المختارة غير موجودة أو معطلة.',
  },
  selectedBrandNotFound: {
    en: 'The selected brand was not found.',
    ar: 'العلامة التجارية المختارة غير موجودة أو معطلة.',
  },
  selectedUnitNotFound: {
    en: 'The selected unit was not found.',
    ar: 'الوحدة المختارة غير موجودة أو معطلة.',
  },
  // the detail says in English what was asked for, so the Arabic does without it
  recordNotFound: { en: 'The requested {detail} was not found.', ar: 'السجل المطلوب غير موجود.' },
  parentCategoryNotFound: {
    en: 'The selected parent category was not found.',
    ar: 'الفئة الرئيسية المختارة غير موجودة أو معطلة.',
  },
  categoryInItself: { en: 'A category cannot be its own parent.', ar: 'لا يمكن أن تتبع الفئة نفسها.' },
  unitInUse: {
    en: 'Units assigned to products cannot be disabled.',
    ar: 'لا يمكن تعطيل وحدة تستخدمها منتجات.',
  },
} as const
