import { inSlices } from '#main/runtime/index.ts'

/** With 30 columns, a few milliseconds of checking or writing. */
const ROWS_AT_ONCE = 250

export const rowSlices = <Row>(rows: readonly Row[]): AsyncGenerator<Row[]> => inSlices(rows, ROWS_AT_ONCE)
