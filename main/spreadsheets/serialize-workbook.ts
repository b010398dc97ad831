import { type CellObject, utils, type WorkSheet, write } from '@e965/xlsx'
import { columnWidths } from '#common/column-widths.ts'

/** A text is always written as a text, never as a formula or a number. */
export type Row = readonly (string | number)[]

export interface SheetLayout {
  readonly name: string
  /** The number format of every cell. */
  readonly cellFormat?: string
  /** Makes each column as wide as its longest cell. */
  readonly fitColumns?: boolean
}

export interface Sheet extends SheetLayout {
  readonly rows: Row[]
}

export function serializeWorkbook(sheets: readonly Sheet[]): Buffer {
  const workbook = utils.book_new()
  for (const sheet of sheets) utils.book_append_sheet(workbook, worksheetOf(sheet), sheet.name)
  return write(workbook, { type: 'buffer', bookType: 'xlsx', compression: true, bookSST: true })
}

function worksheetOf({ rows, cellFormat: z, fitColumns }: Sheet): WorkSheet {
  const cellOf = (value: string | number): CellObject =>
    typeof value === 'number' ? { t: 'n', v: value, z } : { t: 's', v: withoutEscapes(value), z }
  const cells = rows.map(row => row.map(cellOf))
  const sheet = utils.aoa_to_sheet(cells, { dense: true })
  if (fitColumns) sheet['!cols'] = columnWidths(rows).map(wch => ({ wch }))
  return sheet
}

/** Workbooks escape characters as "_x0041_", so literal text of that form needs its underscore escaped. */
const withoutEscapes = (text: string): string => text.replace(/_(?=x[\dA-F]{4}_)/gi, '_x005F_')
