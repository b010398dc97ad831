import type { Statement, Statements } from './statements.ts'

interface Remembered {
  readonly value: unknown
  readonly tables: readonly string[]
}

/** A cache of read results by key, cleared when a table that they come from is written. */
export class RememberedReads {
  readonly #statements: Statements
  readonly #reads = new Map<string, Remembered>()
  #version: unknown

  constructor(statements: Statements) {
    this.#statements = statements
  }

  get<Value>(key: string, tables: readonly string[], read: () => Value): Value {
    // `data_version` changes when another connection writes
    const [version] = this.#statements.prepare('PRAGMA data_version').get([], 'list') as unknown[]
    if (version !== this.#version) this.forget()
    this.#version = version
    const remembered = this.#reads.getOrInsertComputed(key, () => ({ value: read(), tables }))
    return remembered.value as Value // it was read under this key
  }

  forget(): void {
    this.#reads.clear()
  }

  /** Call for every statement of a transaction. */
  note({ changes }: Statement): void {
    if (changes === 'nothing' || this.#reads.size === 0) return
    for (const [key, { tables }] of this.#reads)
      if (changes === 'anything' || tables.includes(changes.table)) this.#reads.delete(key)
  }
}
