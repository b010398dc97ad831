// Runs in the thread that `ReadThread` starts.

import { DatabaseSync } from 'node:sqlite'
import { parentPort, workerData } from 'node:worker_threads'
import { PACKED_AT_ONCE, type PackedBatch, pack } from './packed-rows.ts'
import { type ReadReply, type ReadRequest, type ReadThreadData, STOPPED, UNPACKED } from './read-messages.ts'
import { defineTextFunctions } from './text-functions.ts'

const BATCH = 1000
const { filePath, signals }: ReadThreadData = workerData
let sent = 0

const reply = (message: ReadReply): void => parentPort?.postMessage(message)

/** Waits until the last batch is unpacked: the service would take several that lie ready in one go. */
function send(id: number, query: number, rows: readonly unknown[] | PackedBatch): void {
  while (!signals[STOPPED] && Atomics.load(signals, UNPACKED) < sent)
    Atomics.wait(signals, UNPACKED, sent - 1)
  if (Atomics.load(signals, STOPPED)) throw new Error('Nobody waits for this read any more')
  reply({ id, query, rows })
  sent++
}

function serve({ id, queries }: ReadRequest): void {
  // not kept open: whoever closes the last connection empties the write-ahead log into the file
  using connection = new DatabaseSync(filePath, { readOnly: true, timeout: 5000 })
  defineTextFunctions(connection)
  connection.exec('BEGIN')
  for (const [query, { text, values, asLists, isPacked }] of queries.entries()) {
    const statement = connection.prepare(text)
    statement.setReturnArrays(asLists)
    const batch = isPacked ? PACKED_AT_ONCE : BATCH
    const sendRows = (rows: readonly unknown[]) => send(id, query, isPacked ? pack(rows) : rows)
    let rows: unknown[] = []
    for (const row of statement.iterate(...values)) {
      rows.push(row)
      if (rows.length < batch) continue
      sendRows(rows)
      rows = []
    }
    sendRows(rows)
  }
}

parentPort?.on('message', (request: ReadRequest | 'stop') => {
  if (request === 'stop') return parentPort?.close()
  try {
    serve(request)
    reply({ id: request.id, isDone: true })
  } catch (failure) {
    // a message carries an error without the fields that others have added to it
    const errcode = failure instanceof Error && 'errcode' in failure ? failure.errcode : undefined
    reply({ id: request.id, failure, errcode })
  }
})
