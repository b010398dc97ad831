import { fromCents } from '#common/decimal.ts'
import type { Cell, ExportTable } from '#contract/table-export.ts'
import type { Label } from '#renderer/ui/language.ts'
import type { Translate } from '../names.ts'

/** A report of the books, as the page shows it and the export writes it. */
export interface Statement {
  readonly title: string
  readonly subtitle?: string
  readonly fileName: string
  /** Whether its two sides agree, where it has two. */
  readonly isBalanced?: boolean
  readonly sheets: readonly Sheet[]
}

export interface SheetColumn {
  readonly label: string
  readonly kind: 'text' | 'money'
}

export interface Sheet {
  readonly heading?: string
  readonly columns: SheetColumn[]
  readonly rows: readonly StatementRow[]
  readonly footer?: Cell[]
}

export interface StatementRow {
  readonly cells: Cell[]
  /** "cost": an amount that lessens the sum, which the page shows in parentheses. */
  readonly look?: 'total' | 'group' | 'detail' | 'cost'
}

/** The columns of a sheet: texts, and then amounts. */
export const columnsOf = (
  t: Translate,
  texts: readonly Label[],
  amounts: readonly Label[] = [],
): SheetColumn[] => [
  ...texts.map(label => ({ label: t(label), kind: 'text' as const })),
  ...amounts.map(label => ({ label: t(label), kind: 'money' as const })),
]

export const amounts = (...cents: number[]): number[] => cents.map(fromCents)

/** Leaves the cell empty where there is nothing. */
export const amountsOrBlank = (...cents: number[]): Cell[] =>
  cents.map(amount => (amount === 0 ? null : fromCents(amount)))

/** Of no-break spaces: a PDF drops others at the start of a cell. */
const INDENT = '\u00a0\u00a0'

export const exportOf = ({ title, subtitle, fileName, sheets }: Statement): ExportTable => ({
  title,
  subtitle,
  fileName,
  sections: sheets.map(({ heading, columns, rows, footer }) => ({
    heading,
    columns,
    rows: rows.map(({ cells, look }) =>
      look === 'detail' ? [`${INDENT}${cells[0]}`, ...cells.slice(1)] : cells,
    ),
    footer,
  })),
})
