import type { AccountType } from '#contract/accounting-results.ts'
import type { EntryLine } from '../journal/write-entry.ts'

interface LineAccount {
  readonly type: AccountType
  readonly systemKey: string | null
}

/**
 * Whether a manual entry pays the VAT of a period to the tax authority, or gets it back: it takes VAT off the books, and
 * nothing is earned or spent. VAT on an import is new, and belongs in the return.
 */
export function settlesVat(lines: readonly EntryLine[], accounts: ReadonlyMap<string, LineAccount>): boolean {
  const accountOf = ({ accountId }: EntryLine) => accounts.get(accountId)
  const isTrade = (line: EntryLine) => ['revenue', 'expense'].includes(accountOf(line)?.type ?? '')
  const takesVatOff = (line: EntryLine) => {
    const key = accountOf(line)?.systemKey
    return (key === 'vat_output' && line.debitCents > 0) || (key === 'vat_input' && line.creditCents > 0)
  }
  return lines.some(takesVatOff) && !lines.some(isTrade)
}
