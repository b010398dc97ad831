import type { Label } from './language.ts'

export const statementLabels = {
  statement: { en: 'Statement', ar: 'كشف حساب' },
  debit: { en: 'Debit', ar: 'مدين' },
  creditEntry: { en: 'Credit', ar: 'دائن' },
  closingBalance: { en: 'Closing balance', ar: 'الرصيد الختامي' },
  totalDebits: { en: 'Total debits', ar: 'إجمالي المدين' },
  noEntries: { en: 'No entries yet', ar: 'لا توجد حركات بعد' },
  totalCredits: { en: 'Total credits', ar: 'إجمالي الدائن' },
} satisfies Record<string, Label>
