import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

const LOCK = 'instance.lock'

/** SQLITE_BUSY: another process holds the lock. */
const busy = 5

/**
 * Locks a data folder for this process; the OS releases the lock however the process dies. Returns false if
 * another process still holds it after `waitMs`.
 */
export function lockFolder(folder: string, waitMs: number): DatabaseSync | false {
  mkdirSync(folder, { recursive: true })
  const lock = openLock(folder, waitMs)
  try {
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE')
    return lock
  } catch (error) {
    lock.close()
    if (error instanceof Error && 'errcode' in error && error.errcode === busy) return false
    throw error
  }
}

/** Until it is closed, nobody can lock the folder; others may share it too. */
export function shareFolder(folder: string): DatabaseSync {
  const share = openLock(folder, 0)
  // SQLite lets go of a file only when the transaction that reads it ends
  share.exec('PRAGMA journal_mode = MEMORY; BEGIN; SELECT * FROM sqlite_schema')
  return share
}

function openLock(folder: string, timeout: number): DatabaseSync {
  try {
    return new DatabaseSync(join(folder, LOCK), { timeout })
  } catch (error) {
    // SQLite names no file
    const reason = error instanceof Error ? error.message : error
    throw new Error(`${join(folder, LOCK)}: ${reason}`, { cause: error })
  }
}
