import { sumOf } from '#common/sum-of.ts'
import { refusal } from '#contract/domain-error.ts'
import { reportMessages } from '#contract/messages/report-messages.ts'
import type { ExportColumn, ExportSection, TableExportInput } from '#contract/table-export.ts'

const MAX_COLUMNS_UNSPLIT = 8
const COLUMNS_BESIDE_FIRST = 6
const MAX_COLUMNS_IN_PORTRAIT = 6
/** The browser lays the whole PDF out at once, and takes about 20 KB of the till's memory for each cell. */
const MAX_CELLS = 100_000

/** A column, with the place of its cells in the section's rows. */
export interface PlacedColumn extends ExportColumn {
  readonly index: number
}

/** As many columns of a section as fit across a page. The rows stay the section's own, with all their cells. */
export interface PagePart extends ExportSection {
  readonly columns: PlacedColumn[]
}

/** Splits the sections that are too wide for a page. Each part repeats the first column, which names the row. */
export const pageParts = ({ title, sections }: TableExportInput): PagePart[] =>
  sections.flatMap(section => {
    const columns = section.columns.map((column, index) => ({ ...column, index }))
    if (columns.length <= MAX_COLUMNS_UNSPLIT) return { ...section, columns }
    const parts: PagePart[] = []
    for (let from = 1; from < columns.length; from += COLUMNS_BESIDE_FIRST)
      parts.push({
        ...section,
        heading: `${section.heading || title} (${parts.length + 1})`,
        columns: [...columns.slice(0, 1), ...columns.slice(from, from + COLUMNS_BESIDE_FIRST)],
      })
    return parts
  })

export const needsLandscape = (parts: readonly PagePart[]): boolean =>
  parts.some(({ columns }) => columns.length > MAX_COLUMNS_IN_PORTRAIT)

export function requirePrintable(parts: readonly PagePart[]): void {
  if (sumOf(parts, ({ rows, columns }) => rows.length * columns.length) > MAX_CELLS)
    throw refusal(reportMessages.tableTooLongForPdf)
}
