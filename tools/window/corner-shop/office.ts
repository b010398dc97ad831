import { nowMs } from '#main/runtime/index.ts'
import type { Request } from '../../bench/big-shop/people.ts'

/** Entries by hand: the day of the month of trade, and what goes from one account to another. */
const ENTRIES: readonly (readonly [
  day: number,
  description: string,
  from: string,
  to: string,
  amount: number,
])[] = [
  [1, 'إيجار المحل', 'bank', 'general_expense', 4200],
  [6, 'إيداع النقد في البنك', 'cash', 'bank', 5000],
  [12, 'فاتورة الكهرباء', 'bank', 'general_expense', 690],
  [13, 'إيداع النقد في البنك', 'cash', 'bank', 6000],
  [20, 'إيداع النقد في البنك', 'cash', 'bank', 6000],
  [27, 'إيداع النقد في البنك', 'cash', 'bank', 6000],
  [28, 'رواتب الموظفين', 'bank', 'general_expense', 6300],
]

export async function doOfficeWork(request: Request, day: number): Promise<void> {
  const accounts = await request('accounting:accounts')
  const idOf = (key: string) => accounts.find(({ systemKey }) => systemKey === key)?.id
  for (const [, description, from, to, amount] of ENTRIES.filter(([due]) => due === day))
    await request('accounting:post-manual', {
      date: new Date(nowMs()).toISOString(),
      description,
      lines: [
        { accountId: idOf(to), debit: amount, credit: 0 },
        { accountId: idOf(from), debit: 0, credit: amount },
      ],
    })
}
