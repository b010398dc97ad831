import {
  attempt,
  DamagedDatabase,
  holdsData,
  isDamage,
  openDatabase,
  type Reader,
  recordError,
} from '#main/runtime/index.ts'

/** Runs a query on a database file without migrating it; undefined if that fails, as on an unfinished one. */
export const askDatabase = <Answer>(file: string, question: (db: Reader) => Answer): Answer | undefined =>
  attempt('database-track', () => read(file, question))

/** The same, but throws a `DamagedDatabase` where the file is no unfinished one. */
export function askUndamaged<Answer>(file: string, question: (db: Reader) => Answer): Answer | undefined {
  try {
    return read(file, question)
  } catch (failure) {
    if (isDamage(failure)) throw new DamagedDatabase(file, failure)
    recordError('database-track', failure)
    return undefined
  }
}

function read<Answer>(file: string, question: (db: Reader) => Answer): Answer | undefined {
  if (!holdsData(file)) return undefined
  const db = openDatabase(file)
  try {
    return question(db)
  } finally {
    db.close()
  }
}
