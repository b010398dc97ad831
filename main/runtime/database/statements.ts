import type { DatabaseSync, SQLInputValue, StatementResultingChanges, StatementSync } from 'node:sqlite'
import { toDatabaseError } from './database-error.ts'

const LIMIT = 500

export interface Statement {
  run(...values: SQLInputValue[]): StatementResultingChanges
  all(...values: SQLInputValue[]): unknown[]
  get(...values: SQLInputValue[]): unknown
  /** The same statement with its rows as lists of values. */
  raw(): Statement
}

/** Prepared statements by their text: preparing costs more than most queries. */
export class Statements {
  readonly #connection: DatabaseSync
  readonly #check: () => void
  readonly #byText = new Map<string, Statement>()

  /** The check comes before every use of a statement; what it throws stops that. */
  constructor(connection: DatabaseSync, check: () => void) {
    this.#connection = connection
    this.#check = check
  }

  prepare(text: string): Statement {
    const known = this.#byText.get(text)
    if (known) return known
    const statement = this.#create(text)
    if (this.#byText.size >= LIMIT) this.#byText.delete(this.#byText.keys().next().value as string)
    this.#byText.set(text, statement)
    return statement
  }

  #create(text: string): Statement {
    const rows = coded(() => this.#connection.prepare(text))
    let lists: Statement | undefined
    return {
      ...this.#callable(rows),
      raw: () => {
        if (lists) return lists
        const prepared = this.#connection.prepare(text)
        prepared.setReturnArrays(true)
        const statement: Statement = { ...this.#callable(prepared), raw: () => statement }
        lists = statement
        return statement
      },
    }
  }

  #callable(statement: StatementSync): Omit<Statement, 'raw'> {
    const use = <Result>(work: () => Result): Result => {
      this.#check()
      return coded(work)
    }
    return {
      run: (...values) => use(() => statement.run(...values)),
      all: (...values) => use(() => statement.all(...values)),
      get: (...values) => use(() => statement.get(...values)),
    }
  }
}

function coded<Result>(work: () => Result): Result {
  try {
    return work()
  } catch (failure) {
    throw toDatabaseError(failure)
  }
}
