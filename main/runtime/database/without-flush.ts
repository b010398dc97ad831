import type { DatabaseSync } from 'node:sqlite'

const FULL = 2

/**
 * Lets commits wait for a later flush until the returned function is called. Only the write-ahead log keeps the order of
 * commits without one; any other journal goes on flushing each. SQLite reads and sets this level while it compiles the
 * statement, so a prepared one would be of no use.
 */
export function withoutFlush(connection: DatabaseSync): (() => void) | undefined {
  const { journal_mode: journal } = { ...connection.prepare('PRAGMA journal_mode').get() }
  const { synchronous } = { ...connection.prepare('PRAGMA synchronous').get() }
  if (journal !== 'wal' || synchronous !== FULL) return undefined
  connection.exec('PRAGMA synchronous = NORMAL')
  return () => connection.exec('PRAGMA synchronous = FULL')
}
