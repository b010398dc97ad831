import { globSync, lstatSync, readdirSync, realpathSync, statSync } from 'node:fs'
import { join } from 'node:path'
import type { HostFolders } from '#host/desktop-host.ts'
import { attempt, keepPrivate } from '#main/runtime/index.ts'

/** What we have written to data folders without closing it to others. */
const OURS = /^(brisk-counter.*|instance\.lock|retail|cafe|backups|zatca|ORBIPOS Backups.*)$/
const FOLDERS = ['retail', 'cafe', '{.,retail,cafe}/backups', 'zatca', 'ORBIPOS Backups*']
/** Each is closed by itself too: their folders may be links to another disk, and those stay open. */
const DATABASES = ['{.,retail,cafe}/brisk-counter*', '{.,retail,cafe}/backups/{backup,before}-*.db']
/** Others may write there, or its files belong to a group. */
const SHARED = 0o2002

/**
 * Closes the data folder to the other users of the machine. One that somebody chose, by name or by a link, may hold more
 * than the shop: while others can use any of that, only our databases in it are closed.
 */
export function closeDataFolder({ userData, userDataIsGiven }: HostFolders): void {
  attempt('files', () => {
    const folder = realpathSync(userData)
    const isChosen = userDataIsGiven || lstatSync(userData).isSymbolicLink()
    const isOurs = !isChosen || !isUsedByOthers(folder)
    if (isOurs) keepPrivate(folder)
    for (const path of globSync(isOurs ? [...FOLDERS, ...DATABASES] : DATABASES, { cwd: folder }))
      keepPrivate(join(folder, path))
  })
}

function isUsedByOthers(folder: string): boolean {
  const modeOf = (path: string) => statSync(path, { throwIfNoEntry: false })?.mode ?? 0
  const theirs = readdirSync(folder).filter(name => !OURS.test(name))
  return (modeOf(folder) & SHARED) > 0 || theirs.some(name => modeOf(join(folder, name)) & 0o077)
}
