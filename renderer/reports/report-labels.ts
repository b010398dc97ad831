import type { Label } from '#renderer/ui/language.ts'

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
  noSales: { en: 'No sales in this period.', ar: 'لا توجد مبيعات في هذه الفترة.' },
  gross: { en: 'Gross', ar: 'إجمالي' },
  net: { en: 'Net', ar: 'صافي' },
  items: { en: 'Items', ar: 'العناصر' },
} satisfies Record<string, Label>

/** These are Arabic in both languages. */
export const arabicTexts = {
  grossProfit: 'مجمل الربح',
  operatingExpenses: 'المصاريف خارج تكلفة البضاعة',
  otherIncome: 'إيرادات أخرى',
  netIncome: 'صافي الدخل',
  incomplete: 'غير مكتمل — راجع التكلفة',
  /** The difference stands between these two. */
  ledgerDiffers: 'فرق بين مستندات الفترة ودفتر الأستاذ: ',
  reviewPosting: '. راجع الترحيل وتواريخ الفترات المقفلة قبل اعتماد التقرير.',
  otherAssets: 'أصول أخرى',
  otherLiabilities: 'التزامات أخرى (تشمل الضريبة)',
  otherEquity: 'رأس المال وباقي حقوق الملكية',
}
