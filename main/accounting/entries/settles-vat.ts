import type { AccountType } from '#contract/accounting-results.ts'
import type { EntryLine } from '../journal/write-entry.ts'

interface LineAccount {
  readonly type: AccountType
  readonly systemKey: string | null
}

/**
 * Whether a manual entry only settles VAT of other periods, and so stays out of the return: it pays the tax authority,
 * gets VAT back from it, or brings forward what was open before the books began. VAT on an import is new, and belongs in
 * the return.
 */
export function settlesVat(lines: readonly EntryLine[], accounts: ReadonlyMap<string, LineAccount>): boolean {
  const posted = lines.map(line => ({ ...line, ...accounts.get(line.accountId) }))
  const has = (key: string) => posted.some(({ systemKey }) => systemKey === key)
  const takesVatOff = posted.some(
    ({ systemKey, debitCents, creditCents }) =>
      (systemKey === 'vat_output' && debitCents > 0) || (systemKey === 'vat_input' && creditCents > 0),
  )
  const balances = posted.filter(({ type }) => type !== 'revenue' && type !== 'expense')
  if (balances.length === posted.length)
    return takesVatOff || (has('opening_balance') && (has('vat_output') || has('vat_input')))

  // a fine or a rounding difference may go with a payment, but no sale or expense is taken back with it
  const takesTradeBack = posted.some(
    ({ type, debitCents, creditCents }) =>
      (type === 'revenue' && debitCents > 0) || (type === 'expense' && creditCents > 0),
  )
  return takesVatOff && !takesTradeBack && new Set(balances.map(({ accountId }) => accountId)).size > 1
}
