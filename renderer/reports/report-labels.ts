/*
 * Holds the texts of the reports in English and Arabic, in three tables: the names of reports, the
 * texts of the page and its figures, and the terms of the books. It is plain data; a component
 * passes a label to the function from useT, which gives the text to show. Through satisfies, an
 * entry that lacks a language is a compile error, while the exact keys stay known to the type
 * checker.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The page looks a name up by report id, so an id in REPORTS needs a key here with the same
 * spelling, or the lookup in the page doesn't compile. A key here doesn't by itself add a report
 * to the list, which is built from REPORT_IDS. The id and the name may differ: 'profit' reads
 * "Income statement".
 */
export const reportLabels = {
  'daily-sales': { en: 'Daily sales', ar: 'المبيعات اليومية' },
  'monthly-sales': { en: 'Monthly sales', ar: 'المبيعات الشهرية' },
  'sales-by-cashier': { en: 'Sales by cashier', ar: 'المبيعات حسب الكاشير' },
  'sales-by-product': { en: 'Sales by product', ar: 'المبيعات حسب المنتج' },
  'sales-by-category': { en: 'Sales by category', ar: 'المبيعات حسب الفئة' },
  purchases: { en: 'Purchases', ar: 'المشتريات' },
  profit: { en: 'Income statement', ar: 'قائمة الدخل' },
  'balance-sheet': { en: 'Balance sheet', ar: 'الميزانية العمومية' },
  inventory: { en: 'Inventory snapshot', ar: 'لقطة المخزون' },
  'low-stock': { en: 'Low stock', ar: 'مخزون منخفض' },
  'dead-stock': { en: 'Dead stock', ar: 'مخزون راكد' },
  expiry: { en: 'Expiry', ar: 'انتهاء الصلاحية' },
  customers: { en: 'Customers', ar: 'العملاء' },
  suppliers: { en: 'Suppliers', ar: 'الموردون' },
  cash: { en: 'Cash', ar: 'النقدية' },
  expenses: { en: 'Expenses', ar: 'المصروفات' },
  tax: { en: 'Tax', ar: 'الضريبة' },
  'product-movement': { en: 'Product movement', ar: 'حركة المنتج' },
  stocktaking: { en: 'Stocktaking', ar: 'الجرد' },
} satisfies Record<string, Label>

/**
 * {date} in booksBegan is a placeholder, as is {total} in ledgerDiffers further down: both
 * languages must keep it, spelt alike. selectReportHint quotes the text of runReport in either
 * language, so the two have to change together.
 */
export const reports = {
  title: { en: 'Reports', ar: 'التقارير' },
  description: { en: 'Review operational and financial reports.', ar: 'مراجعة التقارير التشغيلية والمالية.' },
  reportType: { en: 'Report type', ar: 'نوع التقرير' },
  runReport: { en: 'Run report', ar: 'تشغيل التقرير' },
  purchaseTotal: { en: 'Purchase total', ar: 'إجمالي المشتريات' },
  returnTotal: { en: 'Return total', ar: 'إجمالي المرتجعات' },
  valuation: { en: 'Valuation', ar: 'التقييم' },
  quantityNet: { en: 'Net quantity', ar: 'صافي الكمية' },
  balanceSheetHint: { en: 'Assets = Liabilities + Equity', ar: 'الأصول = الخصوم + حقوق الملكية' },
  retainedEarnings: { en: 'Retained earnings', ar: 'الأرباح المحتجزة' },
  cashOnHand: { en: 'Cash on hand', ar: 'النقدية' },
  receivables: { en: 'Receivables', ar: 'الذمم المدينة' },
  payables: { en: 'Payables', ar: 'الذمم الدائنة' },
  period: { en: 'Period', ar: 'الفترة' },
  selectReportHint: { en: 'Select a report and click Run report.', ar: 'اختر تقريراً واضغط تشغيل التقرير.' },
  loadingReport: { en: 'Loading report…', ar: 'جارٍ تحميل التقرير…' },
  booksBegan: {
    en: 'Accounting began on {date}. The figures from before come from the sales and cash records.',
    ar: 'بدأت المحاسبة في {date}. الأرقام قبل ذلك مأخوذة من سجلات المبيعات والصندوق.',
  },
  noSales: { en: 'No sales in this period.', ar: 'لا توجد مبيعات في هذه الفترة.' },
  gross: { en: 'Gross', ar: 'إجمالي' },
  net: { en: 'Net', ar: 'صافي' },
  items: { en: 'Items', ar: 'العناصر' },
} satisfies Record<string, Label>

/** What the books are read by. The English screens show the Arabic as well. */
export const terms = {
  grossProfit: { en: 'Gross profit', ar: 'مجمل الربح' },
  operatingExpenses: { en: 'Other expenses', ar: 'المصاريف خارج تكلفة البضاعة' },
  otherIncome: { en: 'Other income', ar: 'إيرادات أخرى' },
  netIncome: { en: 'Net income', ar: 'صافي الدخل' },
  incomplete: { en: 'Incomplete — check cost', ar: 'غير مكتمل — راجع التكلفة' },
  ledgerDiffers: {
    en: 'The documents of this period and the ledger differ by {total}. Check the postings and the closed periods before you rely on this report.',
    ar: 'فرق بين مستندات الفترة ودفتر الأستاذ: {total}. راجع الترحيل وتواريخ الفترات المقفلة قبل اعتماد التقرير.',
  },
  otherAssets: { en: 'Other assets', ar: 'أصول أخرى' },
  otherLiabilities: { en: 'Other liabilities (with VAT)', ar: 'التزامات أخرى (تشمل الضريبة)' },
  otherEquity: { en: 'Capital and other equity', ar: 'رأس المال وباقي حقوق الملكية' },
} satisfies Record<string, Label>
