import { fromCents } from '#common/decimal.ts'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { type Cell, type ExportColumn, type ExportSection, MAX_ROWS } from '#contract/table-export.ts'
import { localDayText } from '#main/runtime/index.ts'

export interface Column<Item> extends ExportColumn {
  readonly cellOf: (item: Item) => Cell
}

/** A text or a plain number; an empty text is an empty cell. */
export const text = <Item>(label: string, valueIn: (item: Item) => Cell | undefined): Column<Item> => ({
  label,
  kind: 'text',
  cellOf(item) {
    const value = valueIn(item) ?? null
    return value === '' ? null : value
  },
})

/** The day that a stored time falls on in the shop. */
export const day = <Item>(label: string, timeIn: (item: Item) => string | null): Column<Item> =>
  text(label, item => {
    const time = timeIn(item)
    return time && localDayText(time)
  })

export const money = <Item>(label: string, centsIn: (item: Item) => number | null): Column<Item> => ({
  label,
  kind: 'money',
  cellOf(item) {
    const cents = centsIn(item)
    // a return's zero is −0
    return cents === null ? null : fromCents(cents || 0)
  },
})

/** Collects the rows of one section. Nothing is ever cut: a report that is too long is refused. */
export class ReportSection<Item> {
  readonly #heading: string
  readonly #columns: readonly Column<Item>[]
  readonly #rows: Cell[][] = []

  constructor(heading: string, columns: readonly Column<Item>[]) {
    this.#heading = heading
    this.#columns = columns
  }

  add(items: readonly Item[]): this {
    if (this.#rows.length + items.length > MAX_ROWS) throw refusal(procurementMessages.tooManyReportRows)
    for (const item of items) this.#rows.push(this.#columns.map(({ cellOf }) => cellOf(item)))
    return this
  }

  finish(): ExportSection {
    const columns = this.#columns.map(({ label, kind }) => ({ label, kind }))
    return { heading: this.#heading, columns, rows: this.#rows }
  }
}
