import { join } from 'node:path'
import { type DatabaseRuntime, recordError } from '#main/runtime/index.ts'
import { resolveBackupsDirectory } from '#main/settings/index.ts'

/** Keeps the device database as it was before the tracks parted; gives back the copies that were written. */
export function archivePreSplitDatabase(
  { client, filePath }: DatabaseRuntime,
  mirrorFolder: string | undefined,
  now: Date,
): string[] {
  const time = now.toISOString().slice(0, 19).replaceAll(/[-:]/g, '').replace('T', '-')
  const folders = [resolveBackupsDirectory(filePath), ...(mirrorFolder ? [mirrorFolder] : [])]
  return folders.flatMap(folder => {
    const copy = join(folder, `before-track-split-${time}.db`)
    try {
      client.copyTo(copy)
      return copy
    } catch (failure) {
      // the database itself stays where it is, so the split doesn't depend on its copy
      recordError('database-track-archive', failure)
      return []
    }
  })
}
