/*
 * Runs queries on a worker thread and gathers their rows, so that the calling thread stays free
 * meanwhile. A read is posted as one request and kept under its id; the replies fill its rows
 * batch by batch until a last one settles its promise. Two shared counters hold the worker back
 * until a batch is unpacked and tell it to give up. The worker is started on demand, ended after a
 * minute without reads, and started again by the next read unless `stop` was called.
 */
import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { CompiledQuery } from './compiled-query.ts'
import { type PackedBatch, PackedRows } from './packed-rows.ts'
import { type ReadReply, type ReadRequest, type ReadThreadData, STOPPED, UNPACKED } from './read-messages.ts'

/** An idle thread costs 10 MB. */
const IDLE_MS = 60_000
const CLOSED = 'The database was closed'

interface Thread {
  readonly worker: Worker
  readonly signals: ReadThreadData['signals']
}

interface ApartQuery {
  readonly compiled: CompiledQuery
  readonly isPacked: boolean
}
type Rows = unknown[] | PackedRows

/**
 * A read in progress. A reply names its query by position, which is the same in `queries` and
 * `rows`.
 */
interface Read {
  readonly queries: readonly ApartQuery[]
  readonly rows: readonly Rows[]
  resolve(rows: readonly Rows[]): void
  reject(failure: unknown): void
}

/**
 * Puts back the code that the error lost on its way between the threads.
 */
const withCode = (failure: unknown, errcode: unknown): unknown =>
  failure instanceof Error && errcode !== undefined ? Object.assign(failure, { errcode }) : failure

/** A thread with connections of its own, for reads that would hold the till. It starts when it is first needed. */
export class ReadThread {
  readonly #filePath: string
  readonly #reads = new Map<number, Read>()
  #thread: Thread | undefined
  #lastId = 0
  #idle: NodeJS.Timeout | undefined
  #isStopped = false

  constructor(filePath: string) {
    this.#filePath = filePath
  }

  /** The rows of each query. All of them see the same state of the database. */
  async run(queries: readonly ApartQuery[]): Promise<readonly Rows[]> {
    if (this.#isStopped) throw new Error(CLOSED)
    // A timer left from the last read would otherwise end the thread under this one.
    clearTimeout(this.#idle)
    this.#thread ??= this.#start()
    const { worker } = this.#thread
    // Undoes the `unref` of an idle thread, so that the process stays alive until the answer is
    // there.
    worker.ref()
    const id = ++this.#lastId
    const request: ReadRequest = {
      id,
      queries: queries.map(({ compiled, isPacked }) => ({ ...compiled.toPlain(), isPacked })),
    }
    worker.postMessage(request)
    // Nothing is awaited since the request was posted, so the read is registered before a reply
    // can be handled.
    return new Promise((resolve, reject) => {
      const rows = queries.map(({ compiled, isPacked }) =>
        isPacked ? new PackedRows(rows => compiled.recordsOf(rows)) : [],
      )
      this.#reads.set(id, { queries, rows, resolve, reject })
    })
  }

  /** Reads fail from now on, also those in progress. Resolves when the thread has closed its connection. */
  stop(): Promise<void> {
    this.#isStopped = true
    return this.#endThread()
  }

  async #endThread(): Promise<void> {
    clearTimeout(this.#idle)
    // The thread is given up before the wait below, so a read that comes meanwhile starts a new
    // one with its own signals.
    const thread = this.#thread
    this.#thread = undefined
    this.#failAll(new Error(CLOSED))
    if (!thread) return
    // not `terminate`, which would leave the connection open
    Atomics.store(thread.signals, STOPPED, 1)
    // The thread may be asleep until a batch is unpacked. It must wake and see STOPPED, because it
    // can't receive the message below before its current read has ended.
    Atomics.notify(thread.signals, UNPACKED)
    thread.worker.ref()
    thread.worker.postMessage('stop')
    await once(thread.worker, 'exit')
  }

  #start(): Thread {
    // Two numbers of 4 bytes each, at the indexes UNPACKED and STOPPED.
    const signals = new Int32Array(new SharedArrayBuffer(8))
    const workerData: ReadThreadData = { filePath: this.#filePath, signals }
    const worker = new Worker(new URL('./serve-reads.ts', import.meta.url), { workerData })
    worker.on('message', (reply: ReadReply) => {
      this.#take(reply)
      if (!('rows' in reply)) return
      // Batches of a read that is already given up count too, since the thread compares this
      // number with all that it has sent: with 2 sent, the third waits until it is 2.
      Atomics.add(signals, UNPACKED, 1)
      Atomics.notify(signals, UNPACKED)
    })
    worker.on('error', failure => {
      if (this.#thread?.worker === worker) this.#thread = undefined
      this.#failAll(failure)
    })
    return { worker, signals }
  }

  #take(reply: ReadReply): void {
    const read = this.#reads.get(reply.id)
    if (!read) return
    if ('rows' in reply) {
      const rows = read.rows[reply.query]
      // safe casts: the thread packs the rows of just these queries
      if (rows instanceof PackedRows) rows.add(reply.rows as PackedBatch)
      else
        for (const row of read.queries[reply.query]?.compiled.recordsOf(reply.rows as unknown[]) ?? [])
          rows?.push(row)
      return
    }
    this.#reads.delete(reply.id)
    if ('failure' in reply) read.reject(withCode(reply.failure, reply.errcode))
    else read.resolve(read.rows)
    if (this.#reads.size > 0) return
    this.#thread?.worker.unref()
    this.#idle = setTimeout(() => this.#endThread(), IDLE_MS).unref()
  }

  #failAll(failure: unknown): void {
    for (const { reject } of this.#reads.values()) reject(failure)
    this.#reads.clear()
  }
}
