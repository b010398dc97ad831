import { globSync, readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { HostFolders } from '#host/desktop-host.ts'
import { attempt, DATABASE_FILE_NAME, keepPrivate } from '#main/runtime/index.ts'

/** Whatever else we write to the data folder is private from the start. */
const OURS = [
  `${DATABASE_FILE_NAME}*`,
  'instance.lock',
  'retail',
  'cafe',
  'backups',
  'zatca',
  'ORBIPOS Backups*',
]
/** Others may write there, or its files belong to a group. */
const SHARED = 0o2002

/**
 * Closes the data folder to the other users of the machine. One that was named for us may hold more than the shop: it is
 * left as it is while others can use anything in it, and only what is ours is closed.
 */
export function closeDataFolder({ userData, userDataIsGiven }: HostFolders): void {
  attempt('files', () => {
    for (const name of globSync(OURS, { cwd: userData })) keepPrivate(join(userData, name))
    if (!userDataIsGiven || !isUsedByOthers(userData)) keepPrivate(userData)
  })
}

function isUsedByOthers(folder: string): boolean {
  const modeOf = (path: string) => statSync(path, { throwIfNoEntry: false })?.mode ?? 0
  return (modeOf(folder) & SHARED) > 0 || readdirSync(folder).some(name => modeOf(join(folder, name)) & 0o077)
}
