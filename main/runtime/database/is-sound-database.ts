import { pathToFileURL } from 'node:url'
import { isDeepStrictEqual } from 'node:util'
import { sql } from 'drizzle-orm'
import { recordError } from '../diagnostics/index.ts'
import { ReadThread } from './read-thread.ts'
import { compileSql } from './reader.ts'

/** Whether SQLite can read all of a file that no program has open. A big one takes minutes, on a thread of its own. */
export async function isSoundDatabase(file: string): Promise<boolean> {
  const thread = new ReadThread(unlockedAddressOf(file))
  try {
    const [findings] = await thread.run([
      { compiled: compileSql(sql`PRAGMA quick_check(1)`), isPacked: false },
    ])
    return isDeepStrictEqual(findings, [{ quick_check: 'ok' }])
  } catch (failure) {
    recordError('database', failure)
    return false
  } finally {
    await thread.stop()
  }
}

/** SQLite then takes no lock and writes no file of its own beside it. */
function unlockedAddressOf(file: string): string {
  const { host, pathname } = pathToFileURL(file)
  // SQLite knows no hosts: a Windows share is a path that begins with two slashes
  return `file://${host && `//${host}`}${pathname}?immutable=1`
}
