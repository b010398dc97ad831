import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import type { BesideWindows } from './set-up-windows.ts'

/**
 * What `npm test` runs on Windows too: tests of what depends on the system (files, locks, the database, processes, the
 * host), and few stories that hold much.
 */
export const DEPENDS_ON_SYSTEM: readonly string[] = [
  'host/dialogs/windows-dialogs',
  'host/on-windows',
  'host/windows',
  'main/backup/backup.test',
  'main/backup/killed-restore',
  'main/backup/restore.test',
  'main/runtime/database/database-runtime',
  'main/runtime/database/killed-process',
  'main/runtime/files',
  'main/tracks/track-change',
  'stories/backup',
  'stories/installed-build',
  'stories/invoice-design',
  'stories/paper-from-windows',
]

/** Runs the tests whose files hold one of the words, or all. */
export async function testOnWindows(beside: BesideWindows, words: readonly string[]): Promise<boolean> {
  const [program = '', ...args] = beside(process.execPath, join(import.meta.dirname, 'tests.ts'), ...words)
  const [code] = await once(spawn(program, args, { stdio: 'inherit' }), 'exit')
  return code === 0
}
