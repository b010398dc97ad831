import type { Label } from './language.ts'

export const statementLabels = {
  statement: { en: 'Statement', ar: 'كشف حساب' },
  debit: { en: 'Debit', ar: 'مدين' },
  creditEntry: { en: 'Credit', ar: 'دائن' },
  closingBalance: { en: 'Closing balance', ar: 'الرصيد الختامي' },
  totalDebits: { en: 'Total debits', ar: 'إجمالي المدين' },
  totalCredits: { en: 'Total credits', ar: 'إجمالي الدائن' },
} satisfies Record<string, Label>
