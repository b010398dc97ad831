import { type CellObject, read, type WorkSheet } from '@e965/xlsx'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { MAX_CELL_LENGTH, MAX_COLUMNS, MAX_UNPACKED_BYTES } from './file-limits.ts'
import { type ParsedFile, parsedFile } from './parsed-file.ts'
import { unpackedSize } from './unpacked-size.ts'

/** The magic numbers of .xlsx and .xls. The library would parse any other file as text. */
const XLSX = '504b0304'
const XLS = 'd0cf11e0'
/** No spreadsheet program has more. */
const SHEET_ROWS = 1_048_576

/** Reads the first sheet. */
export function parseWorkbook(bytes: Buffer): ParsedFile {
  const rows: (CellObject[] | undefined)[] = firstSheet(bytes)['!data'] ?? []
  if (rows.length > SHEET_ROWS) throw refusal(fileMessages.tooManyRows)
  return parsedFile(rows.values().map(textsOf))
}

/** Blank rows and cells can be missing. */
function textsOf(row: readonly (CellObject | undefined)[] = []): string[] {
  if (row.length > MAX_COLUMNS) throw refusal(fileMessages.tooManyColumns)
  return Array.from(row, textOf)
}

function firstSheet(bytes: Buffer): WorkSheet {
  const kind = bytes.toString('hex', 0, 4)
  if (kind !== XLSX && kind !== XLS) throw unreadable()
  try {
    // an archive that lies about its size runs into the limits of the process
    if (kind === XLSX && unpackedSize(bytes) > MAX_UNPACKED_BYTES) throw refusal(fileMessages.unpacksTooLarge)
    const valuesOnly = { cellText: false, cellHTML: false, cellFormula: false }
    const { SheetNames, Sheets } = read(bytes, { dense: true, sheets: 0, ...valuesOnly })
    const sheet = Sheets[SheetNames[0] ?? '']
    if (sheet) return sheet
  } catch (failure) {
    if (failure instanceof AuthDomainError) throw failure
    if (failure instanceof Error && failure.message.includes('password-protected'))
      throw refusal(fileMessages.protectedWorkbook)
  }
  throw unreadable()
}

const unreadable = () => refusal(fileMessages.unreadableWorkbook)

/** The stored value, not the displayed one: 15 where the sheet shows 15.00. */
function textOf(cell: CellObject | undefined): string {
  if (cell?.t === 'e') return '#ERROR'
  const text = String(cell?.v ?? '')
  if (text.length > MAX_CELL_LENGTH) throw refusal(fileMessages.cellTooLong)
  return text.trim()
}
