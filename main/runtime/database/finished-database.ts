import { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'
import { sql } from 'drizzle-orm'
import { isDamage } from './damaged-database.ts'
import { ReadThread } from './read-thread.ts'
import { compileSql, createReader, type Reader } from './reader.ts'
import { Statements } from './statements.ts'

// Databases that nobody writes any more, such as backups. SQLite takes no locks on them and makes no files beside them.

function addressOf(file: string): string {
  const { host, pathname } = pathToFileURL(file)
  // SQLite knows no hosts: a Windows share is a path that begins with two slashes
  return `file://${host && `//${host}`}${pathname}?immutable=1`
}

export function openFinished(file: string): Reader & Disposable {
  const connection = new DatabaseSync(addressOf(file), { readOnly: true })
  const statements = new Statements(connection)
  return {
    ...createReader(text => statements.prepare(text)),
    [Symbol.dispose]: () => connection.close(),
  }
}

/** Reads the whole file, on a thread of its own: minutes for a big one on a slow disk. */
export async function isSoundDatabase(file: string): Promise<boolean> {
  const thread = new ReadThread(addressOf(file))
  try {
    const [findings] = await thread.run([
      { compiled: compileSql(sql`PRAGMA quick_check(1)`), isPacked: false },
    ])
    const [finding] = findings as { quick_check: string }[]
    return finding?.quick_check === 'ok'
  } catch (failure) {
    if (isDamage(failure)) return false
    throw failure
  } finally {
    await thread.stop()
  }
}
