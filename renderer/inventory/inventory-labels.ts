/*
 * Holds the wording of the inventory screens and exports, each text in English and Arabic, and
 * maps codes to it. Components and exports pick the language when they use a label, so nothing
 * here depends on the current one. Stock statuses are mapped through a closed type, while movement
 * types are looked up by any string. A movement type without an entry gives undefined although the
 * type says string, so whoever looks one up needs a fallback.
 */
import type { SafeStockItemSummary } from '#contract/inventory.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry has the shape of a label but keeps the exact keys, so a
 * misspelt `inventory.onHnad` fails to compile; an annotation as a record would let it through.
 * Some texts are the same under two keys, such as `damaged` and `writeOffDamaged`, so that one can
 * be reworded without the other. The placeholders in braces, `{count}` and `{total}`, are filled
 * in by name at the time of export and must be spelt alike in both languages.
 */
export const inventory = {
  title: { en: 'Inventory', ar: 'المخزون' },
  description: {
    en: 'Track stock levels, movements, alerts, and stocktakes.',
    ar: 'تتبع مستويات المخزون والحركات والتنبيهات والجرد.',
  },
  valuation: { en: 'Valuation', ar: 'التقييم' },
  stocktake: { en: 'Stocktake', ar: 'الجرد' },
  receive: { en: 'Receive', ar: 'استلام' },
  issue: { en: 'Issue', ar: 'صرف' },
  adjust: { en: 'Adjust', ar: 'تعديل' },
  writeOff: { en: 'Write off', ar: 'إتلاف' },
  onHand: { en: 'On hand', ar: 'المتوفر' },
  startStocktake: { en: 'Start stocktake', ar: 'بدء الجرد' },
  completeStocktake: { en: 'Complete stocktake', ar: 'إتمام الجرد' },
  variance: { en: 'Variance', ar: 'الفرق' },
  lowStock: { en: 'Low stock', ar: 'مخزون منخفض' },
  outOfStock: { en: 'Out of stock', ar: 'نفاد المخزون' },
  expiringSoon: { en: 'Expiring soon', ar: 'ينتهي قريباً' },
  expired: { en: 'Expired', ar: 'منتهي الصلاحية' },
  damaged: { en: 'Damaged', ar: 'تالف' },
  allStock: { en: 'All stock', ar: 'كل المخزون' },
  searchSkuName: { en: 'Search SKU or name', ar: 'بحث برمز المنتج أو الاسم' },
  when: { en: 'When', ar: 'الوقت' },
  actor: { en: 'Actor', ar: 'المستخدم' },
  expected: { en: 'Expected', ar: 'المتوقع' },
  counted: { en: 'Counted', ar: 'المعدود' },
  recentStocktakes: { en: 'Recent stocktakes', ar: 'عمليات الجرد الأخيرة' },
  noOpenStocktake: {
    en: 'No open stocktake. Start one to count inventory.',
    ar: 'لا يوجد جرد مفتوح. ابدأ جرداً لعد المخزون.',
  },
  productsCount: { en: 'products', ar: 'منتجات' },
  newOnHandQuantity: { en: 'New on-hand quantity', ar: 'الكمية الجديدة المتوفرة' },
  unitCost: { en: 'Unit cost', ar: 'تكلفة الوحدة' },
  expiryDate: { en: 'Expiry date', ar: 'تاريخ الانتهاء' },
  writeOffType: { en: 'Write-off type', ar: 'نوع الإتلاف' },
  writeOffDamaged: { en: 'Damaged', ar: 'تالف' },
  writeOffExpired: { en: 'Expired', ar: 'منتهي الصلاحية' },
  selectProduct: { en: 'Select product', ar: 'اختر المنتج' },
  tabStock: { en: 'Stock', ar: 'المخزون' },
  tabMovements: { en: 'Movements', ar: 'الحركات' },
  tabStocktake: { en: 'Stocktake', ar: 'الجرد' },
  min: { en: 'Min', ar: 'الحد الأدنى' },
  statusOk: { en: 'ok', ar: 'جيد' },
  statusLow: { en: 'low', ar: 'منخفض' },
  statusOut: { en: 'out', ar: 'نفاد' },
  statusExpired: { en: 'expired', ar: 'منتهي' },
  statusDamaged: { en: 'damaged', ar: 'تالف' },
  stocktakeCompleted: { en: 'Completed', ar: 'مكتمل' },
  stocktakeCancelled: { en: 'Cancelled', ar: 'ملغى' },
  nearestExpiry: { en: 'Nearest expiry', ar: 'أقرب انتهاء' },
  productionDate: { en: 'Production date', ar: 'تاريخ الإنتاج' },
  batchNumber: { en: 'Batch / lot no. (optional)', ar: 'رقم التشغيلة (اختياري)' },
  stockMovements: { en: 'Stock movements', ar: 'حركات المخزون' },
  noStock: { en: 'No products found', ar: 'لا توجد منتجات' },
  noMovements: { en: 'No stock movements yet', ar: 'لا توجد حركات مخزون بعد' },
  onlyListedProducts: {
    en: 'For another product, search for it on the Stock tab first.',
    ar: 'لاختيار منتج آخر ابحث عنه أولاً في تبويب المخزون.',
  },
  exportCutShort: {
    en: 'The file holds only the first {count} of {total} rows.',
    ar: 'يحتوي الملف على أول {count} صف فقط من أصل {total}.',
  },
} satisfies Record<string, Label>

/** In place of a valuation that is missing; Arabic in both languages. */
export const COST_NEEDS_REVIEW = 'تحتاج التكلفة إلى مراجعة'

/**
 * The keys are the statuses of the contract, so a status added there fails to compile until it has
 * a label here. Lookups therefore need no fallback.
 */
export const statusLabels: Readonly<Record<SafeStockItemSummary['status'], Label>> = {
  ok: inventory.statusOk,
  low: inventory.statusLow,
  out: inventory.statusOut,
  expired: inventory.statusExpired,
  damaged: inventory.statusDamaged,
}

/** The movement types as an Arabic export names them. */
export const MOVE_AR: Readonly<Record<string, string>> = {
  receive: 'استلام',
  issue: 'صرف',
  adjustment: 'تعديل',
  damage: 'إتلاف',
  expiry: 'إتلاف',
  sale: 'بيع',
  sale_return: 'مرتجع بيع',
  purchase_receive: 'استلام مشتريات',
  purchase_return: 'مرتجع مشتريات',
  stocktake: 'جرد',
}
