import type { Statements } from './statements.ts'

/** A cache of read results by key, cleared by any write. */
export class RememberedReads {
  readonly #statements: Statements
  readonly #values = new Map<string, unknown>()
  #version: unknown

  constructor(statements: Statements) {
    this.#statements = statements
  }

  get<Value>(key: string, read: () => Value): Value {
    // `data_version` changes when another connection writes
    const [version] = this.#statements.prepare('PRAGMA data_version').get([], 'list') as unknown[]
    if (version !== this.#version) this.forget()
    this.#version = version
    if (!this.#values.has(key)) this.#values.set(key, read())
    return this.#values.get(key) as Value // it was read under this key
  }

  forget(): void {
    this.#values.clear()
  }
}
