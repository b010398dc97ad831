// Runs in the thread that `ReadThread` starts. It loads nothing of ours, so that it starts fast.

import { DatabaseSync } from 'node:sqlite'
import { parentPort, workerData } from 'node:worker_threads'
import type { PlainQuery } from './compiled-query.ts'

/** Queries that see one state of the database. */
export interface ReadRequest {
  readonly id: number
  readonly queries: readonly PlainQuery[]
}

/** The rows come in batches, so that the service never unpacks many at once. */
export type ReadReply =
  | { readonly id: number; readonly query: number; readonly rows: readonly unknown[] }
  | { readonly id: number; readonly failure: unknown }
  | { readonly id: number; readonly isDone: true }

export interface ReadThreadData {
  readonly filePath: string
  /** How many batches the service has unpacked. */
  readonly unpacked: Int32Array<SharedArrayBuffer>
}

const BATCH = 1000
const { filePath, unpacked }: ReadThreadData = workerData
let sent = 0

const reply = (message: ReadReply): void => parentPort?.postMessage(message)

/** Waits until the last batch is unpacked: the service would take several that lie ready in one go. */
function send(id: number, query: number, rows: readonly unknown[]): void {
  Atomics.wait(unpacked, 0, sent - 1)
  reply({ id, query, rows })
  sent++
}

parentPort?.on('message', ({ id, queries }: ReadRequest) => {
  try {
    // not kept open: whoever closes the last connection empties the write-ahead log into the file
    using connection = new DatabaseSync(filePath, { readOnly: true, timeout: 5000 })
    connection.exec('BEGIN')
    for (const [query, { text, values, asLists }] of queries.entries()) {
      const statement = connection.prepare(text)
      statement.setReturnArrays(asLists)
      let rows: unknown[] = []
      for (const row of statement.iterate(...values)) {
        rows.push(row)
        if (rows.length < BATCH) continue
        send(id, query, rows)
        rows = []
      }
      send(id, query, rows)
    }
    reply({ id, isDone: true })
  } catch (failure) {
    reply({ id, failure })
  }
})
