import { existsSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import { pathToFileURL } from 'node:url'
import { type SQL, sql } from 'drizzle-orm'
import { isDamage } from './damaged-database.ts'
import { holdsData } from './holds-data.ts'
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
export const isSoundDatabase = (file: string): Promise<boolean> =>
  passes(addressOf(file), sql`PRAGMA quick_check(1)`)

/**
 * The same for a shop that is closed, with the log beside its file. It takes longer, because damage that showed at work may be
 * one that only the indexes know of.
 */
export async function isSoundShop(file: string): Promise<boolean> {
  if (!holdsData(file)) return false // an empty one would pass too
  const hasLog = existsSync(`${file}-wal`)
  return passes(hasLog ? file : addressOf(file), sql`PRAGMA integrity_check(1)`)
}

async function passes(address: string, check: SQL): Promise<boolean> {
  const thread = new ReadThread(address)
  try {
    const [findings] = await thread.run([{ compiled: compileSql(check), isPacked: false }])
    const [finding = {}] = findings as object[]
    return Object.values(finding)[0] === 'ok'
  } catch (failure) {
    if (isDamage(failure)) return false
    throw failure
  } finally {
    await thread.stop()
  }
}
