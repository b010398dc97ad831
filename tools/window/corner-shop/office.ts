/*
 * Plays the owner's side of the month: fixed ledger entries on their days, and a cash session that
 * takes in shelf rent. Both functions work through the `request` they are given and keep nothing
 * between calls. The session's id goes back to the caller, who decides when to close it.
 */
import { isoNow } from '#main/runtime/index.ts'
import type { Request } from '../../bench/big-shop/people.ts'

type Entry = readonly [day: number, description: string, from: string, to: string, amount: number]

/** What the owner enters by hand, by the day of the played month. */
const ENTRIES: readonly Entry[] = [
  [5, 'إيجار المحل', 'bank', 'general_expense', 4200],
  [6, 'إيداع النقد في البنك', 'cash', 'bank', 9000],
  [12, 'فاتورة الكهرباء', 'bank', 'general_expense', 690],
  [13, 'إيداع النقد في البنك', 'cash', 'bank', 11_500],
  [15, 'تسوية مدفوعات البطاقات', 'card_clearing', 'bank', 14_000],
  [20, 'إيداع النقد في البنك', 'cash', 'bank', 11_500],
  [26, 'تسوية مدفوعات البطاقات', 'card_clearing', 'bank', 8000],
  [27, 'إيداع النقد في البنك', 'cash', 'bank', 11_500],
  [28, 'رواتب الموظفين', 'bank', 'general_expense', 6300],
]

export async function keepBooks(request: Request, today: number): Promise<void> {
  const accounts = await request('accounting:accounts')
  const idOf = (key: string) => accounts.find(({ systemKey }) => systemKey === key)?.id
  // An entry becomes two lines of the same amount, so debits equal credits: on day 5, 4200 is
  // debited to `general_expense` and credited to `bank`.
  for (const [day, description, from, to, amount] of ENTRIES)
    if (day === today)
      await request('accounting:post-manual', {
        date: isoNow(),
        description,
        lines: [
          { accountId: idOf(to), debit: amount, credit: 0 },
          { accountId: idOf(from), debit: 0, credit: amount },
        ],
      })
}

/** A supplier pays for its place beside the till. Returns the drawer, which is still open. */
export async function collectShelfRent(request: Request): Promise<string> {
  // With the 45 below, the drawer holds 545, which is the balance that `playMonth` closes it with.
  const { id: sessionId } = await request('cash:open', { openingBalance: 500 })
  await request('cash:transact', { sessionId, kind: 'income', amount: 45, notes: 'إيجار واجهة العرض' })
  return sessionId
}
