import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { isBlank, isNumber } from './cells.ts'
import { MAX_CELL_LENGTH, MAX_COLUMNS } from './file-limits.ts'
import { type ParsedFile, parsedFile } from './parsed-file.ts'

/** Each line is one row, even inside quotes, so that an unclosed quote can't swallow the following rows. */
export const parseCsvText = (text: string): ParsedFile =>
  parsedFile(text.matchAll(/[^\n]+/g).map(([line]) => parseCsvLine(line.trim())))

/** A quote turns quoting on or off wherever it stands; inside quotes, two of them are one. */
function parseCsvLine(line: string): string[] {
  const cells: string[] = []
  let cell = ''
  let isQuoted = false
  const endCell = () => {
    // a spreadsheet program writes a comma for every column that was ever formatted
    if (cells.length < MAX_COLUMNS) cells.push(withoutApostrophe(cell.trim()))
    else if (!isBlank(cell)) throw refusal(fileMessages.tooManyColumns)
    cell = ''
  }
  for (let at = 0; at < line.length; at++) {
    const sign = line[at]
    if (sign === ',' && !isQuoted) endCell()
    else if (sign !== '"') cell += sign
    else if (isQuoted && line[at + 1] === '"') {
      cell += sign
      at++
    } else isQuoted = !isQuoted
    if (cell.length > MAX_CELL_LENGTH) throw refusal(fileMessages.cellTooLong)
  }
  endCell()
  return cells
}

export const serializeCsv = (lines: readonly (readonly string[])[]): string =>
  lines.map(serializeCsvRow).join('\n')

const serializeCsvRow = (cells: readonly string[]): string =>
  cells
    .map(cell => withApostrophe(inOneLine(cell)))
    .map(cell => (/[",]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell))
    .join(',')

/** Flattens line breaks, which would begin a new row in the CSV file. */
export const inOneLine = (text: string): string =>
  text.replace(/\s+/g, blanks => (/[\r\n]/.test(blanks) ? ' ' : blanks))

// guards against formula injection; a text that already has the apostrophe gets another, to survive re-import
const withApostrophe = (text: string): string =>
  /^'*[=+\-@]/.test(text) && !isNumber(text) ? `'${text}` : text
const withoutApostrophe = (text: string): string => (/^'+[=+\-@]/.test(text) ? text.slice(1) : text)
