import { globSync } from 'node:fs'
import { join } from 'node:path'
import { copyToMirror, resolveBackupsDirectory } from '#main/backup/index.ts'
import {
  type DatabaseRuntime,
  fileStamp,
  isoNow,
  recordDiagnostic,
  recordError,
  sha256OfFile,
} from '#main/runtime/index.ts'

const PREFIX = 'before-track-split-'
const SCOPE = 'database-track-archive'

/** Keeps the device database as it was before the split into track databases, and a second copy in the mirror. */
export async function archivePreSplitDatabase(
  { client, filePath }: DatabaseRuntime,
  findMirror?: () => Promise<string>,
): Promise<void> {
  const folder = resolveBackupsDirectory(filePath)
  if (globSync(`${PREFIX}*.db`, { cwd: folder }).length > 0) return
  const file = join(folder, `${PREFIX}${fileStamp(isoNow())}.db`)
  // best effort: the device database itself is kept, so the split doesn't depend on the copies
  try {
    await client.copyTo(file)
    recordDiagnostic('info', 'database', 'track split: archived the shared database')
    // the start doesn't wait for it: the mirror may lie on a network drive
    if (findMirror) void mirrorArchive(file, findMirror)
  } catch (failure) {
    recordError(SCOPE, failure)
  }
}

async function mirrorArchive(file: string, findMirror: () => Promise<string>): Promise<void> {
  try {
    await copyToMirror({ file, checksumSha256: await sha256OfFile(file) }, await findMirror())
    recordDiagnostic('info', 'database', 'track split: mirrored the archive')
  } catch (failure) {
    recordError(SCOPE, failure)
  }
}
