import { globSync } from 'node:fs'
import { join } from 'node:path'
import { attempt, type DatabaseRuntime, fileStamp, isoNow, recordDiagnostic } from '#main/runtime/index.ts'
import { resolveBackupsDirectory } from '#main/settings/index.ts'

const PREFIX = 'before-track-split-'

/** Keeps one copy of the device database as it was before the tracks parted. */
export function archivePreSplitDatabase({ client, filePath }: DatabaseRuntime): void {
  const folder = resolveBackupsDirectory(filePath)
  if (globSync(`${PREFIX}*.db`, { cwd: folder }).length > 0) return
  // the database itself stays where it is, so the split doesn't depend on its copy
  attempt('database-track-archive', () => {
    client.copyTo(join(folder, `${PREFIX}${fileStamp(isoNow())}.db`))
    recordDiagnostic('info', 'database', 'track split: archived the shared database')
  })
}
