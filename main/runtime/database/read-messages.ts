import type { PlainQuery } from './compiled-query.ts'
import type { PackedBatch } from './packed-rows.ts'

// Between `ReadThread` and the thread itself.

/** Queries that see one state of the database. */
export interface ReadRequest {
  readonly id: number
  readonly queries: readonly (PlainQuery & { readonly isPacked: boolean })[]
}

/** The rows come in batches, so that the service never unpacks many at once. */
export type ReadReply =
  | { readonly id: number; readonly query: number; readonly rows: readonly unknown[] | PackedBatch }
  | { readonly id: number; readonly failure: unknown; readonly errcode: unknown }
  | { readonly id: number; readonly isDone: true }

export interface ReadThreadData {
  readonly filePath: string
  readonly signals: Int32Array<SharedArrayBuffer>
}
/** In `signals`: how many batches the service has unpacked. */
export const UNPACKED = 0
/** In `signals`: not 0 once the service wants no more. */
export const STOPPED = 1
