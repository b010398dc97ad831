const MAX_ANSWERED = 500

/** Collects the limited list of rows for a result: those with errors first, then the others. */
export class AnsweredRows<Row> {
  readonly #bad: Row[] = []
  readonly #others: Row[] = []
  readonly #isBad: (row: Row) => boolean

  constructor(isBad: (row: Row) => boolean) {
    this.#isBad = isBad
  }

  add(row: Row): void {
    const rows = this.#isBad(row) ? this.#bad : this.#others
    if (rows.length < MAX_ANSWERED) rows.push(row)
  }

  list(): Row[] {
    return [...this.#bad, ...this.#others].slice(0, MAX_ANSWERED)
  }
}
