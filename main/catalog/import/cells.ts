const NUMBER = /^[+-]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?$/i
const ON = ['1', 'true', 'yes', 'y', 'active', 'enabled']
const OFF = ['0', 'false', 'no', 'n', 'inactive', 'disabled']

export const isBlank = (cell: string | undefined): boolean => !cell?.trim()

export const isNumber = (cell: string): boolean => NUMBER.test(cell.trim())

/** 0 for a blank cell; NaN for 12,50 and whatever else isn't written as a plain number. */
export const parseNumberCell = (cell = ''): number => (isBlank(cell) || isNumber(cell) ? Number(cell) : NaN)

export function parseBooleanCell(cell: string, otherwise: boolean): boolean {
  const word = cell.trim().toLowerCase()
  return ON.includes(word) || (otherwise && !OFF.includes(word))
}

/** The first is the primary one. */
export const parseBarcodeCell = (cell = ''): string[] => [
  ...new Set(
    cell
      .split('|')
      .map(code => code.trim())
      .filter(Boolean),
  ),
]
