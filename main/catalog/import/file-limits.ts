/** The messages in `formMessages` name these numbers. A real product list of the largest upload stays within them. */
export const MAX_ROWS = 1_000_000
export const MAX_COLUMNS = 500
/** As in spreadsheet programs: a column that isn't imported may hold long texts. */
export const MAX_CELL_LENGTH = 32_767
export const MAX_UNPACKED_BYTES = 500_000_000

/** For a cell that is imported. No field takes more than the description does. */
export const MAX_VALUE_LENGTH = 2_000
