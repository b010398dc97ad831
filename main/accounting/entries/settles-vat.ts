import type { AccountType } from '#contract/accounting-results.ts'
import type { EntryLine } from '../journal/write-entry.ts'

interface LineAccount {
  readonly type: AccountType
  readonly systemKey: string | null
}

/**
 * Whether a manual entry pays the VAT of a period to the tax authority, or gets it back: it takes VAT off the books against
 * another balance. A fine or a rounding difference may go with it, but no sale or expense is taken back. VAT on an import
 * is new, and belongs in the return.
 */
export function settlesVat(lines: readonly EntryLine[], accounts: ReadonlyMap<string, LineAccount>): boolean {
  let takesVatOff = false
  const balances = new Set<string>()
  for (const { accountId, debitCents, creditCents } of lines) {
    const { type, systemKey } = accounts.get(accountId) ?? {}
    if ((type === 'revenue' && debitCents > 0) || (type === 'expense' && creditCents > 0)) return false
    if (type !== 'revenue' && type !== 'expense') balances.add(accountId)
    takesVatOff ||=
      (systemKey === 'vat_output' && debitCents > 0) || (systemKey === 'vat_input' && creditCents > 0)
  }
  return takesVatOff && balances.size > 1
}
