const NARROWEST = 8
const WIDEST = 50
const PADDING = 2

/** For a workbook: the width of each column in characters, to fit its longest cell. */
export function columnWidths(lines: readonly (readonly (string | number | null)[])[]): number[] {
  const widths: number[] = []
  for (const line of lines)
    line.forEach((cell, column) => {
      widths[column] = Math.max(
        widths[column] ?? NARROWEST,
        Math.min(WIDEST, String(cell ?? '').length + PADDING),
      )
    })
  return widths
}
