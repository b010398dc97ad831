import { readdir, rm } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { keepPrivate } from '#main/runtime/index.ts'
import { type CheckedFile, copyWhole } from './copy-whole.ts'

/** How many backups the mirror keeps. */
const MIRROR_KEEP = 14

/** Outside the application's data, so that a copy outlives an uninstall. */
export async function backupMirrorRoot(
  { installed, folders }: Pick<DesktopHost, 'installed' | 'folders'>,
  track?: BusinessTrack,
): Promise<string> {
  const root = installed
    ? join(await folders.documents(), 'ORBIPOS Backups')
    : join(folders.userData, 'ORBIPOS Backups (dev)')
  keepPrivate(root)
  return track ? join(root, track) : root
}

/** Fails when the copy isn't what the checksum says. */
export async function copyToMirror(
  original: CheckedFile,
  folder: string,
  signal?: AbortSignal,
): Promise<void> {
  if (!(await copyWhole(original, join(folder, basename(original.file)), signal)))
    throw new Error('mirror copy does not match the backup checksum')
  keepPrivate(folder) // the first copy has made it
}

/** Copies a finished backup into the mirror, and removes the oldest there. */
export async function mirrorBackup(backup: CheckedFile, folder: string, signal?: AbortSignal): Promise<void> {
  await copyToMirror(backup, folder, signal)
  const ours = (await readdir(folder)).filter(name => name.startsWith('backup-')).sort()
  // where the clock stands in the past, the latest copy has the oldest name
  const earlier = ours.filter(name => name.endsWith('.db') && name !== basename(backup.file))
  const oldest = earlier.slice(0, 1 - MIRROR_KEEP)
  // left over from a process that was killed while it copied
  const unfinished = ours.filter(name => name.endsWith('.db.part'))
  for (const name of [...oldest, ...unfinished]) await rm(join(folder, name), { force: true })
}
