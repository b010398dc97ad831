import type { Tx } from '#main/runtime/index.ts'
import { type AccountIds, accountIdOf } from '../journal/books.ts'
import { type DraftLine, finalizeDraft } from '../journal/draft.ts'
import { insertEntry, type NewEntry } from '../journal/write-entry.ts'

interface AssetEntry extends Omit<NewEntry, 'lines'> {
  readonly assetName: string
  readonly lines: readonly DraftLine[]
}

/** Writes the entry, unless no line has an amount. It carries no cost centre, and is refused in a closed period. */
export function writeAssetEntry(tx: Tx, accounts: AccountIds, entry: AssetEntry): void {
  const draft = finalizeDraft(entry)
  if (!draft) return
  const lines = draft.lines.map(({ key, debit, credit }) => ({
    accountId: accountIdOf(accounts, key),
    debitCents: debit,
    creditCents: credit,
    memo: entry.assetName,
  }))
  insertEntry(tx, { ...entry, lines })
}
