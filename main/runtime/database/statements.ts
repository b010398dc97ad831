import type { DatabaseSync, SQLInputValue, StatementResultingChanges, StatementSync } from 'node:sqlite'
import { ProgrammingError } from '../programming-error.ts'
import { toDatabaseError } from './database-error.ts'

const LIMIT = 1000

/** Told of every failure before it is thrown. */
type NoteFailure = (failure: unknown) => void

/** Prepared statements by their text: preparing costs more than most queries. */
export class Statements {
  readonly #connection: DatabaseSync
  readonly #noteFailure: NoteFailure
  readonly #byText = new Map<string, Statement>()

  constructor(connection: DatabaseSync, noteFailure: NoteFailure = () => {}) {
    this.#connection = connection
    this.#noteFailure = noteFailure
  }

  prepare(text: string): Statement {
    const known = this.#byText.get(text)
    if (known) return known
    const statement = coded(() => new Statement(this.#connection, text, this.#noteFailure), this.#noteFailure)
    if (this.#byText.size >= LIMIT) this.#byText.delete(this.#byText.keys().next().value as string)
    this.#byText.set(text, statement)
    return statement
  }
}

/** Rows as records by column name, or as lists of values. */
type RowShape = 'record' | 'list'

/** What a statement may write, by its first words. */
type Changes = 'nothing' | 'anything' | { readonly table: string }

const READS = /^\s*(select|pragma|begin|commit|rollback|savepoint|release)\b/i
const WRITES = /^\s*(?:insert into|update|delete from)\s+"(\w+)"(?!\.)/i

function changesOf(text: string): Changes {
  if (READS.test(text)) return 'nothing'
  const [, table] = WRITES.exec(text) ?? []
  return table ? { table } : 'anything'
}

export class Statement {
  readonly changes: Changes
  readonly #connection: DatabaseSync
  readonly #text: string
  readonly #prepared: StatementSync
  readonly #noteFailure: NoteFailure
  #writes: boolean | undefined

  constructor(connection: DatabaseSync, text: string, noteFailure: NoteFailure) {
    this.#connection = connection
    this.#text = text
    this.#noteFailure = noteFailure
    this.changes = changesOf(text)
    this.#prepared = connection.prepare(text)
  }

  get writes(): boolean {
    // a statement that writes opens a write transaction, which its bytecode shows
    this.#writes ??=
      !/^\s*(select|explain)\b/i.test(this.#text) &&
      this.#connection
        .prepare(`EXPLAIN ${this.#text}`)
        .all()
        .some(step => step.opcode === 'Transaction' && step.p2 !== 0)
    return this.#writes
  }

  run(values: readonly unknown[] = []): StatementResultingChanges {
    return coded(() => this.#prepared.run(...values.map(toBound)), this.#noteFailure)
  }

  all(values: readonly unknown[], shape: RowShape): unknown[] {
    this.#prepared.setReturnArrays(shape === 'list')
    return coded(() => this.#prepared.all(...values.map(toBound)), this.#noteFailure)
  }

  get(values: readonly unknown[], shape: RowShape): unknown {
    this.#prepared.setReturnArrays(shape === 'list')
    return coded(() => this.#prepared.get(...values.map(toBound)), this.#noteFailure)
  }
}

/** The driver binds every number as a float, and so would make `7 / 2` 3.5 and store NaN as NULL. */
export function toBound(value: unknown): SQLInputValue {
  if (typeof value === 'boolean' || Number.isSafeInteger(value)) return BigInt(value as boolean | number)
  if (value === undefined || Number.isNaN(value))
    throw new ProgrammingError(`Cannot bind ${value} to a query`)
  // as the first value, the driver would take it for named parameters, and shift the others by one
  if (typeof value === 'object' && value !== null && !ArrayBuffer.isView(value))
    throw new ProgrammingError('Cannot bind an object, a list or a Date to a query')
  return value as SQLInputValue // the driver refuses what it can't bind
}

function coded<Result>(work: () => Result, noteFailure: NoteFailure): Result {
  try {
    return work()
  } catch (failure) {
    noteFailure(failure)
    throw toDatabaseError(failure)
  }
}
