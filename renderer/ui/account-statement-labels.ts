/*
 * Holds the English and Arabic texts of an account statement. The headings, totals and empty
 * message are looked up by key, while the descriptions of entries form a list to be searched.
 * Several of those have a `{detail}` place for the part that differs from entry to entry.
 */
import type { Label } from './language.ts'

/**
 * `satisfies` checks that each value is a `Label` but keeps the exact keys, so a mistyped key
 * doesn't compile.
 */
export const statementLabels = {
  statement: { en: 'Statement', ar: 'كشف حساب' },
  debit: { en: 'Debit', ar: 'مدين' },
  creditEntry: { en: 'Credit', ar: 'دائن' },
  closingBalance: { en: 'Closing balance', ar: 'الرصيد الختامي' },
  totalDebits: { en: 'Total debits', ar: 'إجمالي المدين' },
  noEntries: { en: 'No entries yet', ar: 'لا توجد حركات بعد' },
  totalCredits: { en: 'Total credits', ar: 'إجمالي الدائن' },
} satisfies Record<string, Label>

/** What the services call an entry, in English only. */
export const entryDescriptions: readonly Label[] = [
  { en: 'Credit sale {detail}', ar: 'بيع آجل {detail}' },
  { en: 'Sale return {detail}', ar: 'مرتجع مبيعات {detail}' },
  { en: 'Debit note {detail}', ar: 'إشعار مدين {detail}' },
  { en: 'Purchase return {detail}', ar: 'مرتجع مشتريات {detail}' },
  { en: 'Purchase {detail}', ar: 'مشتريات {detail}' },
  { en: 'Payment (cash)', ar: 'دفعة (نقدي)' },
  { en: 'Payment (card)', ar: 'دفعة (بطاقة)' },
  { en: 'Payment (transfer)', ar: 'دفعة (تحويل)' },
]
