/*
 * Holds the English and Arabic texts for returns: the titles, the tabs, the searches, the empty
 * lists and the refusals. Components pass an entry to the translator from useT, which picks the
 * language, so both texts of an entry have to say the same. Some entries are reached through
 * lookup tables, such as the one that gives the history its badges, and not by name at the place
 * of use.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * Some texts depend on others. The hint in howToReturn quotes the tabs, so renaming tabSales or
 * tabPurchases means rewording it in both languages. The limit in quantityInvalid repeats
 * MAX_QUANTITY of the return draft, where 10,000 still passes and 10,001 doesn't. Entries that
 * read alike, such as purchaseReturns and purchaseReturnCount, are separate keys, so changing one
 * leaves the other as it was.
 */
export const returnsLabels = {
  title: { en: 'Returns', ar: 'المرتجعات' },
  saleReturn: { en: 'Sale return', ar: 'مرتجع مبيعات' },
  purchaseReturn: { en: 'Purchase return', ar: 'مرتجع مشتريات' },
  refundMethod: { en: 'Refund method', ar: 'طريقة الاسترداد' },
  createReturn: { en: 'Create return', ar: 'إنشاء مرتجع' },
  purchaseReturns: { en: 'Purchase returns', ar: 'مرتجعات المشتريات' },
  party: { en: 'Party', ar: 'الطرف' },
  actor: { en: 'Processed by', ar: 'تمت المعالجة بواسطة' },
  pageDescription: {
    en: 'Traceable sales and purchase return workflows with inventory and balance adjustments.',
    ar: 'مسارات مرتجعات المبيعات والمشتريات القابلة للتتبع مع تعديلات المخزون والأرصدة.',
  },
  tabHistory: { en: 'History', ar: 'السجل' },
  tabSales: { en: 'Sales', ar: 'المبيعات' },
  tabPurchases: { en: 'Purchases', ar: 'المشتريات' },
  searchInvoicePartyReason: {
    en: 'Search invoice, party, or reason',
    ar: 'بحث برقم الفاتورة أو الطرف أو السبب',
  },
  allReturns: { en: 'All returns', ar: 'كل المرتجعات' },
  loadingReturns: { en: 'Loading returns…', ar: 'جاري تحميل المرتجعات…' },
  returnInvoice: { en: 'Return invoice', ar: 'فاتورة المرتجع' },
  searchInvoiceCustomer: { en: 'Search invoice or customer', ar: 'بحث برقم الفاتورة أو العميل' },
  searchInvoiceSupplier: { en: 'Search invoice or supplier', ar: 'بحث برقم الفاتورة أو المورد' },
  selectLineToReturn: { en: 'Select at least one line to return.', ar: 'اختر بنداً واحداً على الأقل للإرجاع.' },
  returnReasonRequired: { en: 'Return reason is required.', ar: 'سبب المرتجع مطلوب.' },
  creditBalance: { en: 'Credit balance', ar: 'رصيد ائتماني' },
  salesReturnTitle: { en: 'Sales return', ar: 'مرتجع مبيعات' },
  saleReturnCount: { en: 'Sales returns', ar: 'مرتجعات المبيعات' },
  purchaseReturnCount: { en: 'Purchase returns', ar: 'مرتجعات المشتريات' },
  saleReturnTotal: { en: 'Sales return total', ar: 'إجمالي مرتجعات المبيعات' },
  purchaseReturnTotal: { en: 'Purchase return total', ar: 'إجمالي مرتجعات المشتريات' },
  noReturns: { en: 'No returns found.', ar: 'لا توجد مرتجعات.' },
  howToReturn: {
    en: 'To return goods, choose “Sales” or “Purchases” above.',
    ar: 'لإرجاع بضاعة، اختر «المبيعات» أو «المشتريات» في الأعلى.',
  },
  noInvoices: {
    en: 'No invoices found. Search by number or name.',
    ar: 'لا توجد فواتير. ابحث بالرقم أو الاسم.',
  },
  quantityInvalid: {
    en: 'A return quantity is a whole number up to 10,000.',
    ar: 'كمية المرتجع عدد صحيح لا يتجاوز 10,000.',
  },
} as const satisfies Record<string, Label>
