import { statSync } from 'node:fs'
import { attempt, openDatabase, type Reader } from '#main/runtime/index.ts'

/** False for a missing file, and for the empty one that an interrupted start leaves. */
export const holdsData = (file: string): boolean => Boolean(statSync(file, { throwIfNoEntry: false })?.size)

/** Runs a query on a database file without migrating it; undefined if that fails, as on an unfinished one. */
export function askDatabase<Answer>(file: string, question: (db: Reader) => Answer): Answer | undefined {
  if (!holdsData(file)) return undefined
  return attempt('database-track', () => {
    const db = openDatabase(file)
    try {
      return question(db)
    } finally {
      db.close()
    }
  })
}
