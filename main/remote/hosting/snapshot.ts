import { rmSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'

/** What one request takes to the hosting. */
export const MAX_SNAPSHOT = 100 * 1024 ** 2

/** Copies a database without its free pages, and checks the copy. What a killed process has written of one is replaced. */
export function writeSnapshot(databasePath: string, target: string): void {
  for (const ending of ['', '-journal']) rmSync(target + ending, { force: true })
  using shop = new DatabaseSync(databasePath, { readOnly: true, timeout: 5000 })
  // whoever keeps the copy flushes it; a sale would wait for that
  shop.exec('PRAGMA synchronous = OFF')
  shop.prepare('VACUUM INTO ?').run(target)
  using snapshot = new DatabaseSync(target, { readOnly: true })
  const fault = snapshot.prepare('PRAGMA integrity_check(1)').get()?.integrity_check
  if (fault !== 'ok') throw new Error(`The database is damaged: ${fault}`)
}
