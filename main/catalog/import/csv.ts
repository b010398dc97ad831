import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { isBlank, isNumber } from './cells.ts'
import { MAX_CELL_LENGTH, MAX_COLUMNS } from './file-limits.ts'
import { type ParsedFile, parsedFile } from './parsed-file.ts'

const SEPARATORS = [',', ';', '\t']
/** A first line by which a file names its separator to a spreadsheet program. */
const NAMED_SEPARATOR = /^"?sep=([^\r\n])"?\r?\n/i

/** Each line is one row, even inside quotes, so that an unclosed quote can't swallow the following rows. */
export function parseCsvText(text: string): ParsedFile {
  const [named = '', separator = separatorOf(text)] = NAMED_SEPARATOR.exec(text) ?? []
  const file = parsedFile(linesOf(text.slice(named.length)).map(line => parseCsvLine(line, separator)))
  // where the comma is the decimal mark, spreadsheet programs don't separate by it
  return separator === ',' ? file : { ...file, hasDecimalCommas: true }
}

/** The one that the headers have most of; a comma if they have none. */
function separatorOf(text: string): string {
  const headers = linesOf(text).find(line => /[^\s,;]/.test(line)) ?? ''
  const unquoted = headers.replace(/"[^"]*"/g, '')
  const [most = ','] = SEPARATORS.toSorted((one, other) => count(unquoted, other) - count(unquoted, one))
  return most
}

const linesOf = (text: string) => text.matchAll(/[^\n]+/g).map(([line]) => line)
const count = (text: string, sign: string): number => text.split(sign).length - 1

/** A quote turns quoting on or off wherever it stands; inside quotes, two of them are one. */
function parseCsvLine(line: string, separator: string): string[] {
  const cells: string[] = []
  let cell = ''
  let isQuoted = false
  const endCell = () => {
    // a spreadsheet program writes a separator for every column that was ever formatted
    if (cells.length < MAX_COLUMNS) cells.push(withoutApostrophe(cell.trim()))
    else if (!isBlank(cell)) throw refusal(fileMessages.tooManyColumns)
    cell = ''
  }
  for (let at = 0; at < line.length; at++) {
    const sign = line[at]
    if (sign === separator && !isQuoted) endCell()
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
