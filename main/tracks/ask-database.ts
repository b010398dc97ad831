import { statSync } from 'node:fs'
import { attempt, openDatabase, type Reader } from '#main/runtime/index.ts'

/** An empty file is what a start leaves that was cut off, and no database. */
export const holdsData = (file: string): boolean => Boolean(statSync(file, { throwIfNoEntry: false })?.size)

/** Reads from a database as it lies there; nothing when it can't answer, as one that was never finished. */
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
