import { sqliteCodeOf } from './database/database-error.ts'

const SQLITE_FULL = 13

/** Whether SQLite or the system says that the disk has no room, however often the failure was wrapped. */
export function isDiskFull(failure: unknown): boolean {
  if (!(failure instanceof Error)) return false
  const { code, cause } = failure as NodeJS.ErrnoException
  return code === 'ENOSPC' || code === 'EDQUOT' || sqliteCodeOf(failure) === SQLITE_FULL || isDiskFull(cause)
}
