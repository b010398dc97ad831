/*
 * Holds the accounts that a shop's books are seeded with, and derives from them the type and the
 * list of the keys that postings use. Seeding walks the rows in order and looks up each parent by
 * its code, so a child placed before its parent would be stored without one. A row with a system
 * key becomes an account that can be posted to; a row without one only groups others. Since the
 * key type comes from the rows themselves, removing or renaming a key breaks the compilation
 * wherever the old one is still used as a SystemKey.
 */
import type { AccountType } from '#contract/accounting-results.ts'

/**
 * The wider shape that seeding reads the rows through. The optional fields can then be read on any
 * row, which the exact literal types of the chart would not allow.
 */
export interface ChartRow {
  /**
   * Unique within the chart. Seeding looks an account up by it, so changing a code here adds a
   * second account to existing books instead of renaming the first.
   */
  readonly code: string
  readonly nameAr: string
  readonly nameEn: string
  /**
   * Gives the normal side when the row names none: debit for an asset or expense, credit for the
   * rest. Accumulated depreciation, 1590, is an asset that sets credit itself. In the chart below
   * a child has the type of its parent.
   */
  readonly type: AccountType
  /** The code of the account above it. */
  readonly parent?: string
  /** By which automatic postings find the account. One without a key is a heading. */
  readonly systemKey?: string
  /** Where it differs from that of the type. */
  readonly normalSide?: 'debit' | 'credit'
}

/** The accounts that every shop starts with. Each stands after its parent. */
export const DEFAULT_CHART = [
  { code: '1000', nameAr: 'الأصول', nameEn: 'Assets', type: 'asset' },
  {
    code: '1100',
    nameAr: 'النقد وما في حكمه',
    nameEn: 'Cash and equivalents',
    type: 'asset',
    parent: '1000',
  },
  {
    code: '1110',
    nameAr: 'الصندوق',
    nameEn: 'Cash on hand',
    type: 'asset',
    parent: '1100',
    systemKey: 'cash',
  },
  { code: '1120', nameAr: 'البنك', nameEn: 'Bank', type: 'asset', parent: '1100', systemKey: 'bank' },
  {
    code: '1130',
    nameAr: 'مدفوعات البطاقات تحت التحصيل',
    nameEn: 'Card settlements clearing',
    type: 'asset',
    parent: '1100',
    systemKey: 'card_clearing',
  },
  {
    code: '1200',
    nameAr: 'العملاء (ذمم مدينة)',
    nameEn: 'Accounts receivable',
    type: 'asset',
    parent: '1000',
    systemKey: 'receivables',
  },
  {
    code: '1300',
    nameAr: 'المخزون',
    nameEn: 'Inventory',
    type: 'asset',
    parent: '1000',
    systemKey: 'inventory',
  },
  {
    code: '1400',
    nameAr: 'ضريبة القيمة المضافة - مدخلات',
    nameEn: 'VAT input',
    type: 'asset',
    parent: '1000',
    systemKey: 'vat_input',
  },
  {
    code: '1500',
    nameAr: 'الأصول الثابتة',
    nameEn: 'Fixed assets',
    type: 'asset',
    parent: '1000',
    systemKey: 'fixed_assets',
  },
  {
    code: '1590',
    nameAr: 'مجمع الإهلاك',
    nameEn: 'Accumulated depreciation',
    type: 'asset',
    parent: '1000',
    systemKey: 'accumulated_depreciation',
    normalSide: 'credit',
  },
  { code: '2000', nameAr: 'الخصوم', nameEn: 'Liabilities', type: 'liability' },
  {
    code: '2100',
    nameAr: 'الموردون (ذمم دائنة)',
    nameEn: 'Accounts payable',
    type: 'liability',
    parent: '2000',
    systemKey: 'payables',
  },
  {
    code: '2200',
    nameAr: 'ضريبة القيمة المضافة - مخرجات',
    nameEn: 'VAT output',
    type: 'liability',
    parent: '2000',
    systemKey: 'vat_output',
  },
  { code: '3000', nameAr: 'حقوق الملكية', nameEn: 'Equity', type: 'equity' },
  {
    code: '3100',
    nameAr: 'رأس المال',
    nameEn: 'Owner capital',
    type: 'equity',
    parent: '3000',
    systemKey: 'owner_capital',
  },
  {
    code: '3200',
    nameAr: 'مسحوبات المالك',
    nameEn: 'Owner drawings',
    type: 'equity',
    parent: '3000',
    systemKey: 'owner_drawings',
  },
  {
    code: '3300',
    nameAr: 'الأرباح المبقاة',
    nameEn: 'Retained earnings',
    type: 'equity',
    parent: '3000',
    systemKey: 'retained_earnings',
  },
  {
    code: '3900',
    nameAr: 'أرصدة افتتاحية',
    nameEn: 'Opening balance equity',
    type: 'equity',
    parent: '3000',
    systemKey: 'opening_balance',
  },
  { code: '4000', nameAr: 'الإيرادات', nameEn: 'Revenue', type: 'revenue' },
  {
    code: '4100',
    nameAr: 'إيرادات المبيعات',
    nameEn: 'Sales revenue',
    type: 'revenue',
    parent: '4000',
    systemKey: 'sales_revenue',
  },
  {
    code: '4200',
    nameAr: 'مردودات المبيعات',
    nameEn: 'Sales returns',
    type: 'revenue',
    parent: '4000',
    systemKey: 'sales_returns',
  },
  {
    code: '4300',
    nameAr: 'إيرادات أخرى',
    nameEn: 'Other income',
    type: 'revenue',
    parent: '4000',
    systemKey: 'other_income',
  },
  {
    code: '4400',
    nameAr: 'زيادة الصندوق',
    nameEn: 'Cash over',
    type: 'revenue',
    parent: '4000',
    systemKey: 'cash_over',
  },
  { code: '5000', nameAr: 'المصروفات', nameEn: 'Expenses', type: 'expense' },
  {
    code: '5100',
    nameAr: 'تكلفة البضاعة المباعة',
    nameEn: 'Cost of goods sold',
    type: 'expense',
    parent: '5000',
    systemKey: 'cogs',
  },
  {
    code: '5200',
    nameAr: 'فروقات وتسويات المخزون',
    nameEn: 'Inventory adjustments',
    type: 'expense',
    parent: '5000',
    systemKey: 'inventory_adjustment',
  },
  {
    code: '5300',
    nameAr: 'عجز الصندوق',
    nameEn: 'Cash short',
    type: 'expense',
    parent: '5000',
    systemKey: 'cash_short',
  },
  {
    code: '5400',
    nameAr: 'مصروفات عامة',
    nameEn: 'General expenses',
    type: 'expense',
    parent: '5000',
    systemKey: 'general_expense',
  },
  {
    code: '5500',
    nameAr: 'مصروف الإهلاك',
    nameEn: 'Depreciation expense',
    type: 'expense',
    parent: '5000',
    systemKey: 'depreciation_expense',
  },
] as const satisfies readonly ChartRow[]

/**
 * The union of the literal keys, such as 'cash' or 'bank'. It depends on "as const": with plain
 * string fields it would widen to string and accept any text. Extract drops the headings, which
 * have no such property, and "satisfies" checks the rows without widening them.
 */
export type SystemKey = Extract<(typeof DEFAULT_CHART)[number], { systemKey: string }>['systemKey']

/**
 * The same keys as values, in the order of the chart. A heading gives an empty array, which
 * flatMap drops, so 29 rows become 23 keys. The "in" test is what lets the compiler see systemKey
 * on the remaining rows.
 */
export const SYSTEM_KEYS: readonly SystemKey[] = DEFAULT_CHART.flatMap(row =>
  'systemKey' in row ? row.systemKey : [],
)
