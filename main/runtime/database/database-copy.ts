import { mkdirSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
import type { DatabaseSync } from 'node:sqlite'
import { moveIntoPlace } from '../files/move-into-place.ts'

/** Writes a complete copy; under its name there is never a half-written one. */
export function writeDatabaseCopy(connection: DatabaseSync, target: string): void {
  const unfinished = `${target}.part`
  mkdirSync(dirname(target), { recursive: true })
  try {
    connection.prepare('VACUUM INTO ?').run(unfinished)
    moveIntoPlace(unfinished, target)
  } catch (failure) {
    rmSync(unfinished, { force: true })
    throw failure
  }
}
