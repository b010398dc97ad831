import { statSync } from 'node:fs'
import {
  attempt,
  DamagedDatabase,
  isDamage,
  openDatabase,
  type Reader,
  recordError,
} from '#main/runtime/index.ts'

/** False for a missing file, and for the empty one that an interrupted start leaves. */
export const holdsData = (file: string): boolean => Boolean(statSync(file, { throwIfNoEntry: false })?.size)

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
