import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { MAX_ROWS } from './file-limits.ts'
import { REQUIRED_IMPORT_FIELDS } from './import-fields.ts'

/** The cells of a spreadsheet as trimmed texts. */
export interface ParsedFile {
  readonly headers: readonly string[]
  /** A row can be shorter or longer than the headers. */
  readonly rows: readonly (readonly string[])[]
  /** Its numbers may read 12,50. */
  readonly hasDecimalCommas?: true
}

/** Takes the first non-blank line for the headers, below a title if there is one. Blank lines are skipped everywhere. */
export function parsedFile(lines: IteratorObject<readonly string[]>): ParsedFile {
  const filled = [...lines.filter(cells => cells.some(Boolean)).take(MAX_ROWS + 2)]
  if (filled.length > MAX_ROWS + 1) throw refusal(fileMessages.tooManyRows)
  const [headers = [], ...rows] = filled.slice(Math.max(0, filled.findIndex(canBeHeaders)))
  return { headers, rows }
}

/** A title fills fewer cells than an import needs columns, of which one can lack its header. */
const canBeHeaders = (cells: readonly string[]): boolean =>
  cells.filter(Boolean).length >= REQUIRED_IMPORT_FIELDS.length - 1
