type Cell = string | number | null | undefined

/** For what people or other systems have written: a spreadsheet program would run it as a formula. */
export const freeText = <Text extends string | null | undefined>(text: Text): Text | string =>
  text && /^\s*[=+\-@]/.test(text) ? `'${text}` : text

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
  return /[",\r\n]/.test(cell) ? `"${cell.replaceAll('"', '""')}"` : cell
}
