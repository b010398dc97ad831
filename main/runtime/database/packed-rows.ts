import { deserialize, serialize } from 'node:v8'
import type { PackedList } from '#contract/channel.ts'

/** As many as the window sends in one piece. */
export const PACKED_AT_ONCE = 250

export interface PackedBatch {
  readonly bytes: Uint8Array
  readonly count: number
}

export const pack = (rows: readonly unknown[]): PackedBatch => ({
  bytes: serialize(rows),
  count: rows.length,
})

/**
 * The rows of a long read, packed by the thread that read them. They lie outside the heap: each garbage collection would
 * stop the till to move 100,000 records about.
 */
export class PackedRows implements PackedList<unknown> {
  readonly #recordsOf: (rows: readonly unknown[]) => readonly unknown[]
  readonly #batches: Uint8Array[] = []
  length = 0

  constructor(recordsOf: (rows: readonly unknown[]) => readonly unknown[]) {
    this.#recordsOf = recordsOf
  }

  add({ bytes, count }: PackedBatch): void {
    this.#batches.push(bytes)
    this.length += count
  }

  slice(from: number, to: number): unknown[] {
    const first = Math.floor(from / PACKED_AT_ONCE)
    const rows = this.#unpack(this.#batches.slice(first, Math.ceil(to / PACKED_AT_ONCE)))
    const start = first * PACKED_AT_ONCE
    return rows.slice(from - start, to - start)
  }

  toJSON(): unknown[] {
    return this.#unpack(this.#batches)
  }

  #unpack(batches: readonly Uint8Array[]): unknown[] {
    return batches.flatMap(bytes => this.#recordsOf(deserialize(bytes)))
  }
}
