/** The cells of a spreadsheet as trimmed texts. */
export interface ParsedFile {
  readonly headers: readonly string[]
  /** A row can be shorter or longer than the headers. */
  readonly rows: readonly (readonly string[])[]
}

/** The first line that holds anything gives the headers; blank lines count for nothing wherever they stand. */
export function parsedFile(lines: readonly (readonly string[])[]): ParsedFile {
  const [headers = [], ...rows] = lines.filter(cells => cells.some(Boolean))
  return { headers, rows }
}
