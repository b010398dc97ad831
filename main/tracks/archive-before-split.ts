import { globSync } from 'node:fs'
import { join } from 'node:path'
import { attempt, type DatabaseRuntime, fileStamp, isoNow, recordDiagnostic } from '#main/runtime/index.ts'
import { resolveBackupsDirectory } from '#main/settings/index.ts'

const PREFIX = 'before-track-split-'

/** Keeps one backup of the device database from before the split into track databases. */
export function archivePreSplitDatabase({ client, filePath }: DatabaseRuntime): void {
  const folder = resolveBackupsDirectory(filePath)
  if (globSync(`${PREFIX}*.db`, { cwd: folder }).length > 0) return
  // best effort: the device database itself is kept, so the split doesn't depend on the backup
  attempt('database-track-archive', () => {
    client.copyTo(join(folder, `${PREFIX}${fileStamp(isoNow())}.db`))
    recordDiagnostic('info', 'database', 'track split: archived the shared database')
  })
}
