import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { MAX_ROWS } from './file-limits.ts'

/** The cells of a spreadsheet as trimmed texts. */
export interface ParsedFile {
  readonly headers: readonly string[]
  /** A row can be shorter or longer than the headers. */
  readonly rows: readonly (readonly string[])[]
  /** Its numbers may read 12,50. */
  readonly hasDecimalCommas?: true
}

/** The first non-blank line holds the headers; blank lines are skipped everywhere. */
export function parsedFile(lines: IteratorObject<readonly string[]>): ParsedFile {
  const [headers = [], ...rows] = lines.filter(cells => cells.some(Boolean)).take(MAX_ROWS + 2)
  if (rows.length > MAX_ROWS) throw refusal(fileMessages.tooManyRows)
  return { headers, rows }
}
