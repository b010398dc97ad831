import type { Statements } from './statements.ts'

/** What reads gave, each under its key, until anything is written. */
export class RememberedReads {
  readonly #statements: Statements
  readonly #values = new Map<string, unknown>()
  #version: unknown

  constructor(statements: Statements) {
    this.#statements = statements
  }

  get<Value>(key: string, read: () => Value): Value {
    // another connection can write, too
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
