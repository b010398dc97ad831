import { type CellObject, read, utils, type WorkSheet, write } from '@e965/xlsx'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/form-messages.ts'
import { type ParsedFile, parsedFile } from './parsed-file.ts'

/** How the files of the two kinds of workbook begin. The package takes any other file for a text. */
const SIGNATURES = ['504b0304', 'd0cf11e0']

/** Reads the first sheet. */
export function parseWorkbook(bytes: Buffer): ParsedFile {
  const rows: (CellObject[] | undefined)[] = firstSheet(bytes)['!data'] ?? []
  // blank rows and cells can be missing
  return parsedFile(Array.from(rows, row => Array.from(row ?? [], textOf)))
}

function firstSheet(bytes: Buffer): WorkSheet {
  if (!SIGNATURES.includes(bytes.toString('hex', 0, 4))) throw unreadable()
  try {
    const { SheetNames, Sheets } = read(bytes, { dense: true, sheets: 0, cellText: false, cellHTML: false })
    const sheet = Sheets[SheetNames[0] ?? '']
    if (sheet) return sheet
  } catch (failure) {
    if (failure instanceof Error && failure.message.includes('password-protected'))
      throw refusal(formMessages.protectedWorkbook.en)
  }
  throw unreadable()
}

const unreadable = () => refusal(formMessages.unreadableWorkbook.en)

/** The stored value, not the displayed one: 15 where the sheet shows 15.00. */
function textOf(cell: CellObject | undefined): string {
  if (cell?.t === 'e') return '#ERROR'
  return String(cell?.v ?? '').trim()
}

/** Every cell is a text and stays one when it is edited, so barcodes keep their zeros and nothing is a formula. */
export function serializeWorkbook(lines: readonly (readonly string[])[]): Buffer {
  const cells = lines.map(line => line.map(text => ({ t: 's', v: withoutEscapes(text), z: '@' })))
  const workbook = utils.book_new(utils.aoa_to_sheet(cells, { dense: true }), 'Products')
  return write(workbook, { type: 'buffer', bookType: 'xlsx', compression: true, bookSST: true })
}

/** A workbook writes a character as "_x0041_": a text that only looks like that has to say so. */
const withoutEscapes = (text: string): string => text.replace(/_(?=x[\dA-F]{4}_)/gi, '_x005F_')
