import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

/** The database engine's code for a lock that another process holds. */
const busy = 5

/**
 * Holds a data folder for one process. The system itself releases the lock when the process dies, however
 * it dies. Gives false when another process still holds it after the waiting time.
 */
export function lockFolder(folder: string, waitMs: number): DatabaseSync | false {
  mkdirSync(folder, { recursive: true })
  const lock = new DatabaseSync(join(folder, 'instance.lock'), { timeout: waitMs })
  try {
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE')
    return lock
  } catch (error) {
    lock.close()
    if (error instanceof Error && 'errcode' in error && error.errcode === busy) return false
    throw error
  }
}
