/*
 * Holds the English and Arabic texts of the invoice screens, with two tables that give the label
 * for a payment method or a kind of document. The list, its filters, the dialog and the export
 * buttons read from the same object, so a changed text can show in several places.
 */
import type { PaymentMethod, SaleKind } from '#contract/sale-record.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * Words in braces, such as `{count}`, are places that `fill` puts values into; they must be spelt
 * the same in both languages and match the names the caller passes. `pdfSaved` ends in a space
 * because the file's path follows it directly. `noMatches` serves both the empty list and a PDF
 * export that finds nothing, and `debitNote` is at once a badge, a button and a kind of document,
 * so its text has to suit all three.
 */
export const invoices = {
  finance: { en: 'Finance', ar: 'المالية' },
  title: { en: 'Invoices', ar: 'الفواتير' },
  description: {
    en: 'Every POS payment auto-creates an invoice and syncs to ZATCA in the background',
    ar: 'كل عملية دفع في نقطة البيع تولّد فاتورة تلقائياً وتُرسل إلى ZATCA في الخلفية',
  },
  showSaved: { en: 'Show saved invoices', ar: 'عرض الفواتير المحفوظة' },
  exportExcel: { en: 'Export Excel', ar: 'تصدير Excel' },
  exporting: { en: 'Exporting...', ar: 'جارٍ التصدير...' },
  exportCutShort: {
    en: 'The file holds only the newest {count} of {total} invoices. Choose a shorter period for the others.',
    ar: 'يحتوي الملف على أحدث {count} فاتورة فقط من أصل {total}. اختر فترة أقصر للبقية.',
  },
  bundlePdf: { en: 'Export invoices as one PDF', ar: 'جمع الفواتير في PDF' },
  preparingPdf: { en: 'Preparing PDF...', ar: 'جارٍ تجهيز PDF...' },
  previewTemplate: { en: 'Preview template', ar: 'معاينة القالب' },
  pdf: { en: 'PDF', ar: 'PDF' },
  pdfSaved: { en: 'PDF saved: ', ar: 'تم حفظ PDF: ' },
  saveCancelled: { en: 'Save cancelled', ar: 'أُلغي الحفظ' },
  print: { en: 'Print', ar: 'طباعة' },
  printing: { en: 'Printing...', ar: 'جارٍ الطباعة...' },
  design: { en: 'Invoice design', ar: 'تصميم الفاتورة' },
  hideDesign: { en: 'Hide invoice design', ar: 'إخفاء تصميم الفاتورة' },
  search: { en: 'Search invoices', ar: 'بحث الفواتير' },
  searchPlaceholder: { en: 'Invoice no / customer / cashier...', ar: 'رقم الفاتورة / العميل / الكاشير...' },
  sales: { en: 'Sales', ar: 'مبيعات' },
  returns: { en: 'Returns', ar: 'مرتجعات' },
  debitNotes: { en: 'Debit notes', ar: 'إشعارات مدينة' },
  dateFrom: { en: 'From date', ar: 'من تاريخ' },
  dateTo: { en: 'To date', ar: 'إلى تاريخ' },
  loading: { en: 'Loading invoices...', ar: 'جارٍ تحميل الفواتير...' },
  savedCount: { en: 'Saved invoices: {count}', ar: 'عدد الفواتير المحفوظة: {count}' },
  noInvoices: {
    en: 'No invoices yet — complete a payment at the register',
    ar: 'لا توجد فواتير بعد — أتمم عملية دفع في نقطة البيع',
  },
  noMatches: { en: 'No invoices match the filters.', ar: 'لا توجد فواتير مطابقة للفلاتر.' },
  position: { en: 'Page {page} of {count} ({total})', ar: 'صفحة {page} من {count} ({total})' },
  walkIn: { en: 'Walk-in', ar: 'عميل نقدي' },
  item: { en: 'item', ar: 'صنف' },
  items: { en: 'items', ar: 'أصناف' },
  return: { en: 'Return', ar: 'مرتجع' },
  debitNote: { en: 'Debit note', ar: 'إشعار مدين' },
  invoice: { en: 'Invoice', ar: 'فاتورة' },
  retail: { en: 'Retail', ar: 'تجزئة' },
  cafe: { en: 'Café', ar: 'مقاهي' },
  standard: { en: 'Standard', ar: 'ضريبية' },
  simplified: { en: 'Simplified', ar: 'مبسطة' },
  eInvoice: { en: 'E-invoice', ar: 'الفاتورة الإلكترونية' },
  localOnly: { en: 'Local only', ar: 'محلية فقط' },
  zatcaAccepted: { en: 'ZATCA accepted', ar: 'مقبولة ZATCA' },
  zatcaSubmitted: { en: 'ZATCA submitted', ar: 'مُرسلة ZATCA' },
  zatcaFailed: { en: 'ZATCA failed', ar: 'فشلت ZATCA' },
  notSynced: {
    en: 'Not synced to ZATCA yet — finish portal setup (device + enable + VAT) for automatic sync',
    ar: 'لم تُرسل إلى ZATCA بعد — أكمل إعداد البوابة (جهاز + تفعيل + رقم ضريبي) لتتم المزامنة تلقائياً',
  },
  cashOutsideShifts: {
    en: 'This cash counts in no shift: the shift that took it is unknown, or had ended before the invoice was recorded.',
    ar: 'هذا النقد غير محسوب في أي وردية: الوردية التي استلمته غير معروفة، أو انتهت قبل تسجيل الفاتورة.',
  },
  cashier: { en: 'Cashier', ar: 'الكاشير' },
  payments: { en: 'Payments', ar: 'الدفع' },
  orderNote: { en: 'Internal order note', ar: 'ملاحظة داخلية للطلب' },
  vatIncluded: { en: 'VAT included', ar: 'الضريبة المشمولة' },
} satisfies Record<string, Label>

/**
 * The `Record` over `PaymentMethod` makes a new method fail to compile until it has a label here,
 * so a lookup by method needs no fallback. The list's badge and the payments in the dialog both
 * read it.
 */
export const paymentMethodLabel: Readonly<Record<PaymentMethod, Label>> = {
  cash: common.cash,
  card: { en: 'Card', ar: 'شبكة' },
  credit: common.credit,
}

/**
 * The full names for the dialog, where the list has shorter ones: a return is "Credit note
 * (return)" here and "Return" there. A debit note has the same text in both. This must stay below
 * `invoices`, which is read as soon as the module loads.
 */
export const documentKindLabel: Readonly<Record<SaleKind, Label>> = {
  sale: { en: 'Sales invoice', ar: 'فاتورة بيع' },
  return: { en: 'Credit note (return)', ar: 'إشعار دائن (مرتجع)' },
  debit: invoices.debitNote,
}
