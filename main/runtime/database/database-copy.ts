import { closeSync, fsyncSync, mkdirSync, openSync, renameSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
import type { DatabaseSync } from 'node:sqlite'

/** Writes a complete copy; under its name there is never a half-written one. */
export function writeDatabaseCopy(connection: DatabaseSync, target: string): void {
  const unfinished = `${target}.part`
  mkdirSync(dirname(target), { recursive: true })
  try {
    connection.prepare('VACUUM INTO ?').run(unfinished)
    const file = openSync(unfinished, 'r+')
    try {
      fsyncSync(file)
    } finally {
      closeSync(file)
    }
    renameSync(unfinished, target)
  } catch (failure) {
    rmSync(unfinished, { force: true })
    throw failure
  }
}
