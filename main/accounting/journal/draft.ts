import { sumOf } from '#common/sum-of.ts'
import type { PartyType } from '#contract/accounting-results.ts'
import type { SystemKey } from '../chart/default-chart.ts'

interface Details {
  readonly memo?: string | null
  readonly partyType?: PartyType
  /** Absent for a sale to nobody known. */
  readonly partyId?: string | null
}

export interface DraftLine extends Details {
  readonly key: SystemKey
  readonly debit: number
  readonly credit: number
}

/** An automatic posting, before its accounts are looked up. */
export interface JournalDraft {
  readonly description: string
  readonly lines: readonly DraftLine[]
}

export const Dr = (key: SystemKey, debit: number, details?: Details): DraftLine => ({
  ...details,
  key,
  debit,
  credit: 0,
})
export const Cr = (key: SystemKey, credit: number, details?: Details): DraftLine => ({
  ...details,
  key,
  debit: 0,
  credit,
})

/** Drops the lines without an amount and checks the others. Null when none is left: there is nothing to post. */
export function finalizeDraft({ description, lines: built }: JournalDraft): JournalDraft | null {
  const lines = built.filter(({ debit, credit }) => debit > 0 || credit > 0)
  if (lines.length === 0) return null
  const isWhole = (amount: number) => Number.isSafeInteger(amount) && amount >= 0
  if (!lines.every(({ debit, credit }) => isWhole(debit) && isWhole(credit) && (debit === 0 || credit === 0)))
    throw new Error('Invalid journal line amounts')
  const debits = sumOf(lines, line => line.debit)
  const credits = sumOf(lines, line => line.credit)
  if (debits !== credits)
    throw new Error(`Unbalanced journal draft (${debits} != ${credits}): ${description}`)
  return { description, lines }
}
