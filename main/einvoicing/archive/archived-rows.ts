import { setImmediate } from 'node:timers/promises'
import { max } from 'drizzle-orm'
import type { SQLiteColumn } from 'drizzle-orm/sqlite-core'
import type { ZatcaArchiveRange } from '#contract/zatca-monitor.ts'
import type { Reader } from '#main/runtime/index.ts'
import { readRecord } from '../monitor/invoice-record.ts'
import { zatcaAuditLogs, zatcaInvoices, zatcaSubmissions } from '../tables.ts'
import {
  PAGE,
  selectAttempts,
  selectDocuments,
  selectJournal,
  selectRecords,
  selectResponses,
} from './queries.ts'

export type ArchivedRecord = ReturnType<ArchivedRows['record']>

/**
 * What belongs into the archive of a range, as it was when the export began, in pages. The till sells and reports
 * meanwhile; nothing is ever deleted, so the last row number of each table tells what came later.
 */
export class ArchivedRows {
  readonly #db: Reader
  readonly #from: string
  readonly #to: string
  readonly #lastRow: { readonly invoice: number; readonly attempt: number; readonly journal: number }
  /** The earliest and the latest attempt of the records read so far. */
  #attempted: readonly [first: string, last: string] | undefined

  constructor(db: Reader, { from, to }: ZatcaArchiveRange) {
    this.#db = db
    this.#from = from ? utcOfSaudi(`${from}T00:00:00.000`) : ''
    this.#to = utcOfSaudi(`${to ?? '9999-12-31'}T23:59:59.999`)
    this.#lastRow = {
      invoice: greatest(db, zatcaInvoices.seq),
      attempt: greatest(db, zatcaSubmissions.seq),
      journal: greatest(db, zatcaAuditLogs.id),
    }
  }

  /** The `seq` of the records, by issue time and counter. Their documents are large: read one at a time. */
  async *recordNumbers(): AsyncGenerator<number[]> {
    const start = { issuedAt: this.#from, icv: -1, seq: 0 }
    const pages = inPages(start, ({ issuedAt, icv, seq }) =>
      selectRecords.all(this.#db, issuedAt, icv, seq, this.#to),
    )
    for await (const page of pages)
      yield page.map(({ seq }) => seq).filter(seq => seq <= this.#lastRow.invoice)
  }

  record(seq: number) {
    const record = readRecord(this.#db, seq)
    const { xmlBase64 = '', clearedXmlBase64 = null } = selectDocuments.get(this.#db, seq) ?? {}
    const all = selectAttempts.all(this.#db, record.id)
    const attempts = all.filter(attempt => attempt.seq <= this.#lastRow.attempt)
    for (const { submittedAt } of attempts) this.#noteAttempt(submittedAt)
    // the answer that settled it isn't in the archive, so the archive mustn't call it settled
    const isSettledSince = all.some(settles) && !attempts.some(settles)
    return {
      ...record,
      status: isSettledSince ? 'submitted' : record.status,
      xmlBase64,
      clearedXmlBase64: isSettledSince ? null : clearedXmlBase64,
      attempts,
    }
  }

  /** The attempts of all records together, by time. Read the records first: they tell where to look. */
  async *responses() {
    if (!this.#attempted) return
    const [first, last] = this.#attempted
    const start = { submittedAt: first, attemptNumber: -1, seq: 0 }
    const pages = inPages(start, ({ submittedAt, attemptNumber, seq }) =>
      selectResponses.all(this.#db, submittedAt, attemptNumber, seq, last),
    )
    for await (const page of pages)
      yield page.filter(({ seq, issuedAt }) => seq <= this.#lastRow.attempt && this.#isInRange(issuedAt))
  }

  /** The journal's rows that name the sale of one of the records. */
  async *journal() {
    const pages = inPages({ id: 0 }, ({ id }) => selectJournal.all(this.#db, id, this.#lastRow.journal))
    for await (const page of pages)
      yield page.filter(
        ({ record }) => record && record.seq <= this.#lastRow.invoice && this.#isInRange(record.issuedAt),
      )
  }

  #isInRange(issuedAt: string): boolean {
    return this.#from <= issuedAt && issuedAt <= this.#to
  }

  #noteAttempt(time: string): void {
    const [first, last] = this.#attempted ?? [time, time]
    this.#attempted = [time < first ? time : first, time > last ? time : last]
  }
}

const utcOfSaudi = (time: string): string => new Date(`${time}+03:00`).toISOString()

const settles = ({ outcome }: { readonly outcome: string }): boolean => outcome !== 'failed'

const greatest = (db: Reader, column: SQLiteColumn): number =>
  Number(
    db
      .select({ value: max(column) })
      .from(column.table)
      .get()?.value ?? 0,
  )

/** Each page begins after the last row of the one before, and other requests run between them. */
async function* inPages<Key, Row extends Key>(
  start: Key,
  readAfter: (key: Key) => Row[],
): AsyncGenerator<Row[]> {
  let last: Key | undefined = start
  while (last) {
    await setImmediate()
    const page: Row[] = readAfter(last)
    last = page[PAGE - 1]
    yield page
  }
}
