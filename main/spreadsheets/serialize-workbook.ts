import { type CellObject, utils, type WorkSheet, write } from '@e965/xlsx'
import { columnWidths } from '#common/column-widths.ts'

/** A text is always written as a text, never as a formula or a number. Null is an empty cell. */
export type Row = readonly (string | number | null)[]

export interface ColumnLayout {
  /** In characters. */
  readonly width: number
  /** The format of the column's numbers, such as "#,##0.00". */
  readonly numberFormat?: string
}

export interface SheetLayout {
  readonly name: string
  /** The number format of every cell. */
  readonly cellFormat?: string
  /** Makes each column as wide as its longest cell. */
  readonly fitColumns?: boolean
  readonly columns?: readonly ColumnLayout[]
  /** The library has one direction for a workbook, so one such sheet turns all. */
  readonly rightToLeft?: boolean
}

export interface Sheet extends SheetLayout {
  readonly rows: Row[]
}

export function serializeWorkbook(sheets: readonly Sheet[]): Buffer {
  const workbook = utils.book_new()
  for (const sheet of sheets) utils.book_append_sheet(workbook, worksheetOf(sheet), sheet.name)
  if (sheets.some(sheet => sheet.rightToLeft)) workbook.Workbook = { Views: [{ RTL: true }] }
  return write(workbook, { type: 'buffer', bookType: 'xlsx', compression: true, bookSST: true })
}

function worksheetOf({ rows, cellFormat: z, fitColumns, columns }: Sheet): WorkSheet {
  function cellOf(value: Row[number], column: number): CellObject | null {
    if (typeof value === 'number') return { t: 'n', v: value, z: columns?.[column]?.numberFormat ?? z }
    return value === null ? null : { t: 's', v: withoutEscapes(value), z }
  }
  const cells = rows.map(row => row.map(cellOf))
  const sheet = utils.aoa_to_sheet(cells, { dense: true })
  const widths = fitColumns ? columnWidths(rows) : columns?.map(({ width }) => width)
  if (widths) sheet['!cols'] = widths.map(wch => ({ wch }))
  return sheet
}

/** Workbooks escape characters as "_x0041_", so literal text of that form needs its underscore escaped. */
const withoutEscapes = (text: string): string => text.replace(/_(?=x[\dA-F]{4}_)/gi, '_x005F_')
