import { statSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'

/** A shop's tables alone take more. */
const MOST_WITHOUT_TABLES = 64 * 1024

/** False for a missing file, and for one without tables, as an interrupted start leaves it. What is damaged holds data. */
export function holdsData(file: string): boolean {
  const size = statSync(file, { throwIfNoEntry: false })?.size ?? 0
  if (size === 0 || size > MOST_WITHOUT_TABLES) return size > 0
  try {
    using db = new DatabaseSync(file) // with its log, which may hold all of them
    return db.prepare('SELECT 1 FROM "sqlite_schema" LIMIT 1').get() !== undefined
  } catch {
    return true
  }
}
