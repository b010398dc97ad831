type Cell = string | number | null | undefined

/** Each column's heading, and what a row has in it. */
export type CsvColumns<Row> = Readonly<Record<string, (row: Row) => Cell>>

/** Without the byte-order mark, a spreadsheet program shows Arabic in the wrong encoding. */
export const csvHeader = <Row>(columns: CsvColumns<Row>): string => `\uFEFF${line(Object.keys(columns))}`

export const csvRow = <Row>(columns: CsvColumns<Row>, row: Row): string =>
  line(Object.values(columns).map(cellOf => cellOf(row)))

const line = (cells: readonly Cell[]): string => `${cells.map(written).join(',')}\r\n`

/** RFC 4180: line breaks stay, inside quotes, so that an answer is kept as it came. */
function written(cell: Cell): string {
  if (typeof cell !== 'string') return String(cell ?? '')
  // a spreadsheet program would run it as a formula
  const text = /^\s*[=+\-@]/.test(cell) ? `'${cell}` : cell
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text
}
