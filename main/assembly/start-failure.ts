import { statfs } from 'node:fs/promises'
import type { Label } from '#common/label.ts'
import { labelOf, type Message } from '#contract/messages/message.ts'
import { startMessages } from '#contract/messages/start-messages.ts'
import { BrowserUnreachable } from '#host/desktop-host.ts'
import { sqliteCodeOf } from '#main/runtime/index.ts'

const { browserForbidden, browserSilent, dataInUse, diskFull, folderNotWritable } = startMessages

/** SQLite's own codes. */
const DATABASE_REASONS: Readonly<Record<number, Message>> = {
  3: folderNotWritable, // SQLITE_PERM
  5: dataInUse, // SQLITE_BUSY
  6: dataInUse, // SQLITE_LOCKED
  8: folderNotWritable, // SQLITE_READONLY
  13: diskFull, // SQLITE_FULL
}
const SQLITE_IOERR = 10
const SQLITE_CANTOPEN = 14

const FILE_REASONS: Readonly<Record<string, Message>> = {
  EBUSY: dataInUse,
  EACCES: folderNotWritable,
  EPERM: folderNotWritable,
  EROFS: folderNotWritable,
}

/** SQLite needs files of its own beside a database before it can read it. */
const ROOM_TO_OPEN = 1024 ** 2

/** What keeps the application from starting, and what to do; undefined where that isn't certain. */
export async function reasonOfFailedStart(failure: unknown, dataFolder: string): Promise<Label | undefined> {
  const reason = await reasonOf(failure, dataFolder)
  return reason && labelOf(reason, dataFolder)
}

async function reasonOf(failure: unknown, folder: string): Promise<Message | undefined> {
  if (failure instanceof BrowserUnreachable) return failure.isForbidden ? browserForbidden : browserSilent
  const code = sqliteCodeOf(failure)
  // what it reports as a broken disk can be a full one
  const mayBeFull = code === SQLITE_IOERR || code === SQLITE_CANTOPEN
  if (mayBeFull && (await isFull(folder))) return diskFull
  return code === undefined ? fileReason(failure, folder) : DATABASE_REASONS[code]
}

function fileReason(failure: unknown, folder: string): Message | undefined {
  if (!(failure instanceof Error)) return undefined
  const { code, path, cause } = failure as NodeJS.ErrnoException
  if (code === 'ENOSPC' || code === 'EDQUOT') return diskFull
  const reason = path?.startsWith(folder) ? FILE_REASONS[code ?? ''] : undefined
  return reason ?? fileReason(cause, folder)
}

async function isFull(folder: string): Promise<boolean> {
  try {
    const { bavail, bsize } = await statfs(folder)
    return bavail * bsize < ROOM_TO_OPEN
  } catch {
    return false // the disk fails in another way
  }
}
