import { globSync } from 'node:fs'
import { basename, join } from 'node:path'
import { copyWhole, resolveBackupsDirectory } from '#main/backup/index.ts'
import {
  type DatabaseRuntime,
  fileStamp,
  isoNow,
  recordDiagnostic,
  recordError,
  sha256OfFile,
} from '#main/runtime/index.ts'

const PREFIX = 'before-track-split-'

/** Keeps the device database as it was before the split into track databases, and a second copy in the mirror. */
export async function archivePreSplitDatabase(
  { client, filePath }: DatabaseRuntime,
  findMirror?: () => Promise<string>,
): Promise<void> {
  const folder = resolveBackupsDirectory(filePath)
  if (globSync(`${PREFIX}*.db`, { cwd: folder }).length > 0) return
  const file = join(folder, `${PREFIX}${fileStamp(isoNow())}.db`)
  let copies = 0
  // best effort: the device database itself is kept, so the split doesn't depend on the copies
  try {
    await client.copyTo(file)
    copies++
    if (findMirror) {
      const archive = { file, checksumSha256: await sha256OfFile(file) }
      if (await copyWhole(archive, join(await findMirror(), basename(file)))) copies++
    }
  } catch (failure) {
    recordError('database-track-archive', failure)
  }
  recordDiagnostic('info', 'database', `track split: archived the shared database (${copies} copies)`)
}
