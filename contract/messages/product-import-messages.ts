/*
 * Holds the texts by which a product import reports on a row, on a cell or on the file as a whole,
 * each in English and Arabic. Where a text has {detail}, labelOf can later fill in what differs
 * from case to case, such as a field, a row number or a barcode. The texts about length and stock
 * range are instead completed by two helpers while the module loads, so the helpers must stand
 * above the object that calls them. The message for a maximum below the minimum is shared with the
 * forms, so a change there shows here too.
 */
import { formMessages } from './form-messages.ts'

/**
 * The field's name is fixed at load: tooLong('brand', …) gives "Invalid brand: use at most 200
 * characters", with no {detail} left to fill. The English name falls inside the sentence and so
 * begins in lower case, unless it is a word like "English"; the Arabic one opens its sentence. The
 * limit is mere wording here, so it has to change in both languages together with the check it
 * describes.
 */
const tooLong = (en: string, ar: string) => ({
  en: `Invalid ${en}: use at most 200 characters`,
  ar: `${ar}: الحد الأقصى 200 حرف`,
})

/**
 * Both stock levels share this range, and by its wording 0 and 1,000,000 are themselves allowed:
 * stockRange('minimum stock', …) gives "Invalid minimum stock: use a whole number from 0 to
 * 1,000,000". How the two levels relate is a separate message, maxBelowMinStock.
 */
const stockRange = (en: string, ar: string) => ({
  en: `Invalid ${en}: use a whole number from 0 to 1,000,000`,
  ar: `${ar}: أدخل عدداً صحيحاً من 0 إلى 1,000,000`,
})

/** What an import says, most of it of a row. */
export const importMessages = {
  ready: { en: 'Ready to import', ar: 'جاهز للاستيراد' },
  missingField: { en: 'Missing required field: {detail}', ar: 'حقل مطلوب ناقص: {detail}' },
  longCell: {
    en: 'Invalid {detail}: the cell has more than 2,000 characters',
    ar: '{detail}: تحتوي الخلية على أكثر من 2,000 حرف',
  },
  errorCell: { en: 'Invalid {detail}: the cell shows an error', ar: '{detail}: تعرض الخلية خطأ' },
  shortenedNumber: {
    en: '{detail} is a shortened number: enter it in full and save the file as .xlsx',
    ar: 'الرقم {detail} مختصر: أدخله كاملاً واحفظ الملف بصيغة ‎.xlsx',
  },
  purchasePrice: { en: 'Invalid purchase price', ar: 'سعر الشراء غير صالح' },
  sellingPrice: { en: 'Invalid selling price', ar: 'سعر البيع غير صالح' },
  sellingPriceWithVat: {
    en: 'Invalid selling price: with VAT it is too high',
    ar: 'سعر البيع مع الضريبة أعلى من الحد المسموح',
  },
  belowPurchasePrice: {
    en: 'Selling price is below purchase price',
    ar: 'سعر البيع أقل من سعر الشراء',
  },
  initialStock: { en: 'Invalid initial stock quantity', ar: 'كمية المخزون الافتتاحي غير صالحة' },
  barcode: { en: 'Invalid barcode format', ar: 'صيغة الباركود غير صالحة' },
  minStock: stockRange('minimum stock', 'أدنى مخزون'),
  maxStock: stockRange('maximum stock', 'أقصى مخزون'),
  maxBelowMinStock: formMessages.maxBelowMinStock,
  sku: {
    en: 'Invalid SKU: use at most 64 letters (A to Z), digits, dots, hyphens and underscores',
    ar: 'رمز المنتج: 64 رمزاً كحد أقصى من الحروف الإنجليزية والأرقام والنقاط والشرطات',
  },
  name: tooLong('name', 'الاسم'),
  nameEn: tooLong('English name', 'الاسم الإنجليزي'),
  nameAr: tooLong('Arabic name', 'الاسم العربي'),
  category: tooLong('category', 'الفئة'),
  brand: tooLong('brand', 'العلامة التجارية'),
  supplier: tooLong('supplier', 'المورد'),
  skuRepeated: { en: 'Duplicate SKU in file (row {detail})', ar: 'رمز المنتج مكرر في الملف (الصف {detail})' },
  barcodeRepeated: {
    en: 'Duplicate barcode in file (row {detail})',
    ar: 'الباركود مكرر في الملف (الصف {detail})',
  },
  skuExists: { en: 'SKU already exists.', ar: 'رمز المنتج موجود بالفعل.' },
  barcodeTaken: { en: 'Barcode {detail} already assigned.', ar: 'الباركود {detail} مستخدم لمنتج آخر.' },
  tooManyBarcodes: {
    en: 'A product has at most {detail} barcodes.',
    ar: 'الحد الأقصى للمنتج {detail} باركود.',
  },
  unitUnknown: { en: 'Unit symbol "{detail}" was not found.', ar: 'لا توجد وحدة مفعّلة رمزها «{detail}».' },
  created: { en: 'Imported successfully.', ar: 'تم الاستيراد بنجاح.' },
  updated: { en: 'Existing product updated.', ar: 'تم تحديث المنتج الموجود.' },
  skuSkipped: {
    en: 'SKU already exists — skipped.',
    ar: 'رمز المنتج موجود بالفعل — تم تخطي الصف.',
  },
  barcodeSkipped: { en: 'Duplicate barcode — skipped.', ar: 'الباركود مكرر — تم تخطي الصف.' },
  failed: { en: 'Import failed.', ar: 'فشل الاستيراد.' },
  rowsAndFileMissing: {
    en: 'Import requires mapped rows or a source file.',
    ar: 'يلزم للاستيراد ملف أو صفوف حُددت حقولها.',
  },
  csvWithoutRows: {
    en: 'CSV must include a header row and at least one data row.',
    ar: 'يجب أن يحتوي ملف CSV على صف للعناوين وصف بيانات واحد على الأقل.',
  },
  csvColumnMissing: {
    en: 'Missing required CSV column: {detail}',
    ar: 'عمود مطلوب ناقص في ملف CSV: {detail}',
  },
  skuMissing: { en: 'SKU is required.', ar: 'رمز المنتج مطلوب.' },
  priceNotNumber: { en: 'A finite decimal amount is required.', ar: 'يجب أن يكون السعر رقماً.' },
} as const
