import type { ProductImportField } from '#contract/product-import-fields.ts'
import type { Label } from '#renderer/ui/language.ts'

const ARABIC_NAMES: Readonly<Record<ProductImportField, string>> = {
  sku: 'رمز المنتج',
  name: 'الاسم',
  nameAr: 'الاسم العربي',
  nameEn: 'الاسم الإنجليزي',
  barcode: 'الباركود',
  category: 'الفئة',
  brand: 'العلامة التجارية',
  unit: 'رمز الوحدة',
  purchasePrice: 'سعر الشراء',
  sellingPrice: 'سعر البيع قبل الضريبة',
  taxRate: 'نسبة الضريبة',
  minStock: 'الحد الأدنى للمخزون',
  maxStock: 'الحد الأقصى للمخزون',
  initialStock: 'المخزون الافتتاحي',
  supplier: 'المورد',
  trackExpiry: 'له تاريخ صلاحية',
  description: 'الوصف',
  isActive: 'نشط',
}

/** The field's name in the template, with its Arabic name on an Arabic screen: refusals and exports use the first. */
export const importFieldLabel = (field: ProductImportField): Label => ({
  en: field,
  ar: `${ARABIC_NAMES[field]} (${field})`,
})
