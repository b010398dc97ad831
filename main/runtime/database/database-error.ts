/** "P2002": a unique value is taken; "P2003": a reference breaks; "P2025": the row to change isn't there. */
export type DatabaseErrorCode = 'P2002' | 'P2003' | 'P2025' | 'P2034' | 'P2010'

export class DatabaseError extends Error {
  override readonly name = 'DatabaseError'
  readonly code: DatabaseErrorCode

  constructor(code: DatabaseErrorCode, message: string, cause?: unknown) {
    super(message, { cause })
    this.code = code
  }
}

export const missingRow = (): DatabaseError => new DatabaseError('P2025', 'The row to change does not exist')

const SQLITE_BUSY = 5
const SQLITE_LOCKED = 6
const codeOf: Readonly<Record<number, DatabaseErrorCode>> = {
  1555: 'P2002', // primary key
  2067: 'P2002', // unique
  [SQLITE_BUSY]: 'P2034',
  [SQLITE_LOCKED]: 'P2034',
}

/** Wraps an SQLite failure in a `DatabaseError` with one of our codes. */
export function toDatabaseError(failure: unknown): unknown {
  if (!(failure instanceof Error) || !('errcode' in failure)) return failure
  // ON DELETE RESTRICT fails with a trigger's result code, so the message decides
  const isReference = failure.message === 'FOREIGN KEY constraint failed'
  const code = isReference ? 'P2003' : (codeOf[Number(failure.errcode)] ?? 'P2010')
  return new DatabaseError(code, failure.message, failure)
}

/** SQLite's code for a failure, without what its extended codes add, however often it was wrapped. */
export function sqliteCodeOf(failure: unknown): number | undefined {
  const code = extendedCodeOf(failure)
  return code === undefined ? undefined : code & 0xff
}

export function extendedCodeOf(failure: unknown): number | undefined {
  if (!(failure instanceof Error)) return undefined
  return 'errcode' in failure ? Number(failure.errcode) : extendedCodeOf(failure.cause)
}
