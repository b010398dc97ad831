import type { AttachmentInput, ManualEntryInput } from '#contract/accounting-entries.ts'
import { isAmountInRange } from '#renderer/ui/amount-limit.ts'
import { parseDecimalInput } from '#renderer/ui/decimal-text.ts'

/** A line of a manual entry as typed. */
export interface EntryLine {
  readonly key: number
  /** Empty until one is chosen; so is the cost centre, which may stay so. */
  readonly accountId: string
  readonly memo: string
  readonly debit: string
  readonly credit: string
  readonly costCenterId: string
}

export interface EntryDraft {
  readonly description: string
  readonly reference: string
  readonly attachment: AttachmentInput | undefined
  /** Why the last picked file was refused. */
  readonly fileFault: string | undefined
  readonly lines: readonly EntryLine[]
}

const blankLine = (key: number): EntryLine => ({
  key,
  accountId: '',
  memo: '',
  debit: '',
  credit: '',
  costCenterId: '',
})

export const BLANK_ENTRY: EntryDraft = {
  description: '',
  reference: '',
  attachment: undefined,
  fileFault: undefined,
  lines: [blankLine(1), blankLine(2)],
}

export const blankLineAfter = (lines: readonly EntryLine[]): EntryLine =>
  blankLine(1 + Math.max(...lines.map(({ key }) => key)))

/** A line is either debited or credited: an amount typed on one side empties the other. */
export function withLineEdit(
  lines: readonly EntryLine[],
  key: number,
  edit: Partial<EntryLine>,
): EntryLine[] {
  const otherSide = edit.debit ? { credit: '' } : edit.credit ? { debit: '' } : {}
  return lines.map(line => (line.key === key ? { ...line, ...edit, ...otherSide } : line))
}

/** Rounds the binary value: 1.005 counts as 1.00. */
const typedCents = (text: string): number => Math.round(parseDecimalInput(text) * 100)

export function totalsOf(lines: readonly EntryLine[]) {
  const debitCents = lines.reduce((sum, line) => sum + typedCents(line.debit), 0)
  const creditCents = lines.reduce((sum, line) => sum + typedCents(line.credit), 0)
  return { debitCents, creditCents, isBlank: debitCents + creditCents === 0 }
}

function isComplete({ accountId, debit, credit }: EntryLine): boolean {
  const amounts = [debit, credit].map(parseDecimalInput)
  return accountId !== '' && amounts.every(isAmountInRange) && amounts.filter(Boolean).length === 1
}

export function isPostable({ description, lines }: EntryDraft): boolean {
  const { debitCents, creditCents } = totalsOf(lines)
  return (
    description.trim() !== '' &&
    debitCents > 0 &&
    debitCents === creditCents &&
    lines.length >= 2 &&
    lines.every(isComplete)
  )
}

export const entryRequest = (draft: EntryDraft, date: string): ManualEntryInput => ({
  date,
  description: draft.description,
  reference: draft.reference.trim() || null,
  attachment: draft.attachment,
  lines: draft.lines.map(line => ({
    accountId: line.accountId,
    debit: parseDecimalInput(line.debit),
    credit: parseDecimalInput(line.credit),
    memo: line.memo.trim() || null,
    costCenterId: line.costCenterId || null,
  })),
})

/** With at least two decimals, so that the points of a column stand in line. */
export function withDecimals(text: string): string {
  if (!/\d/.test(text)) return text
  const [whole, fraction = ''] = text.split('.')
  return `${whole || 0}.${fraction.padEnd(2, '0')}`
}
