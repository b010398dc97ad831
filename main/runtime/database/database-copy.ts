import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import type { DatabaseSync } from 'node:sqlite'
import { moveIntoPlace } from '../files/move-into-place.ts'

/** Writes a complete copy while nothing else runs, as before a migration. `DatabaseCopies` is for a shop that is open. */
export function writeDatabaseCopy(connection: DatabaseSync, target: string): void {
  const unfinished = `${target}.part`
  mkdirSync(dirname(target), { recursive: true })
  try {
    writeFileSync(unfinished, '', { mode: 0o600 }) // SQLite would let everybody read it
    connection.prepare('VACUUM INTO ?').run(unfinished)
    moveIntoPlace(unfinished, target)
  } catch (failure) {
    rmSync(unfinished, { force: true })
    throw failure
  }
}
