import { globSync } from 'node:fs'
import { access, constants } from 'node:fs/promises'
import { join } from 'node:path'
import type { Label } from '#common/label.ts'
import { labelOf, type Message } from '#contract/messages/message.ts'
import { startMessages } from '#contract/messages/start-messages.ts'
import { BrowserUnreachable, type DesktopHost } from '#host/desktop-host.ts'
import { isDiskFull, readDiskSpace, recordError, sqliteCodeOf } from '#main/runtime/index.ts'
import { FilesMissing } from './missing-files.ts'
import { isSelfCheck } from './self-checks/requested.ts'
import { WINDOW_FRAME } from './window-frame.ts'

const {
  browserBlocked,
  browserForbidden,
  browserOccupied,
  browserSilent,
  dataInUse,
  diskFull,
  filesMissing,
  folderNotWritable,
} = startMessages

const BROWSER_REASONS: Readonly<Record<BrowserUnreachable['obstacle'], Message>> = {
  forbidden: browserForbidden,
  silent: browserSilent,
  occupied: browserOccupied,
  blocked: browserBlocked,
}

/** SQLite's own codes. */
const DATABASE_REASONS: Readonly<Record<number, Message>> = {
  3: folderNotWritable, // SQLITE_PERM
  5: dataInUse, // SQLITE_BUSY
  6: dataInUse, // SQLITE_LOCKED
  8: folderNotWritable, // SQLITE_READONLY
}
const SQLITE_IOERR = 10
const SQLITE_CANTOPEN = 14

const FILE_REASONS: Readonly<Record<string, Message>> = {
  EBUSY: dataInUse,
  EACCES: folderNotWritable,
  EPERM: folderNotWritable,
  EROFS: folderNotWritable,
}

const DATABASES = ['brisk-counter.db', '{retail,cafe}', '{retail,cafe}/brisk-counter.db']

/** SQLite needs files of its own beside a database before it can read it. */
const ROOM_TO_OPEN = 1024 ** 2

/** Says why the application doesn't start, and ends it. */
export async function endFailedStart(host: DesktopHost, cloudMode: boolean, failure: unknown): Promise<void> {
  recordError('app', failure)
  const text = failure instanceof Error ? failure.message : String(failure)
  const reason = await reasonOfFailedStart(failure, host.folders.userData)
  if (cloudMode || isSelfCheck(host.installed)) {
    console.error(reason ? `${reason.en}\n${text}` : text)
    host.exit(1)
  }
  const { ar, en } = reason ?? startMessages.unknown
  await host.showError(WINDOW_FRAME.title, [ar, en, text].join('\n\n'))
  host.quit()
}

/** What keeps the application from starting, and what to do; undefined where that isn't certain. */
export async function reasonOfFailedStart(failure: unknown, dataFolder: string): Promise<Label | undefined> {
  const reason = await reasonOf(failure, dataFolder)
  return reason && labelOf(reason, dataFolder)
}

async function reasonOf(failure: unknown, folder: string): Promise<Message | undefined> {
  if (isDiskFull(failure)) return diskFull
  if (failure instanceof BrowserUnreachable) return BROWSER_REASONS[failure.obstacle]
  if (failure instanceof FilesMissing) return filesMissing
  const code = sqliteCodeOf(failure)
  // what it reports as a broken disk can be a full one
  const mayBeFull = code === SQLITE_IOERR || code === SQLITE_CANTOPEN
  if (mayBeFull && (await isFull(folder))) return diskFull
  if (code === SQLITE_CANTOPEN) return reasonOfClosed(folder)
  return code === undefined ? fileReason(failure, folder) : DATABASE_REASONS[code]
}

function fileReason(failure: unknown, folder: string): Message | undefined {
  if (!(failure instanceof Error)) return undefined
  const { code, path, cause } = failure as NodeJS.ErrnoException
  const reason = path?.startsWith(folder) ? FILE_REASONS[code ?? ''] : undefined
  return reason ?? fileReason(cause, folder)
}

/** What SQLite can't open may belong to another user, as after one start by the administrator. */
async function reasonOfClosed(folder: string): Promise<Message | undefined> {
  try {
    for (const path of ['.', ...globSync(DATABASES, { cwd: folder })])
      await access(join(folder, path), constants.W_OK)
    return undefined
  } catch (failure) {
    return fileReason(failure, folder)
  }
}

async function isFull(folder: string): Promise<boolean> {
  try {
    return (await readDiskSpace(folder)).freeBytes < ROOM_TO_OPEN
  } catch {
    return false // the disk fails in another way
  }
}
