import { globSync, readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { HostFolders } from '#host/desktop-host.ts'
import { attempt, keepPrivate } from '#main/runtime/index.ts'

/** What we have written to data folders without closing it to others. */
const OURS = /^(brisk-counter\.db.*|instance\.lock|retail|cafe|backups|zatca|ORBIPOS Backups.*)$/
const FOLDERS = ['retail', 'cafe', '{.,retail,cafe}/backups', 'zatca', 'ORBIPOS Backups*']
const DATABASES = ['{.,retail,cafe}/brisk-counter.db*', '{.,retail,cafe}/backups/{backup,before}-*.db']
/** Others may write there, or its files belong to a group. */
const SHARED = 0o2002

/**
 * Closes the data folder to the other users of the machine. One that was named for us may hold more than the shop: while
 * others can use any of that, only our databases in it are closed.
 */
export function closeDataFolder({ userData, userDataIsGiven }: HostFolders): void {
  attempt('files', () => {
    const isOurs = !userDataIsGiven || !isUsedByOthers(userData)
    if (isOurs) keepPrivate(userData)
    for (const path of globSync(isOurs ? FOLDERS : DATABASES, { cwd: userData }))
      keepPrivate(join(userData, path))
  })
}

function isUsedByOthers(folder: string): boolean {
  const modeOf = (path: string) => statSync(path, { throwIfNoEntry: false })?.mode ?? 0
  const theirs = readdirSync(folder).filter(name => !OURS.test(name))
  return (modeOf(folder) & SHARED) > 0 || theirs.some(name => modeOf(join(folder, name)) & 0o077)
}
