/*
 * Checks which permissions are left after `closeDataFolder` has run on real folders and files.
 * Each case builds a data folder with a database, a backup and a file that isn't ours, then
 * compares the modes of all of them. The folder is closed or left open depending on the case, but
 * the databases end up closed in each.
 */
import { chmodSync, mkdirSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect } from 'vitest'
import type { HostFolders } from '#host/desktop-host.ts'
import { getDiagnostics, keepPrivate } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testOnLinux } from '#main/testing/test-on-linux.ts'
import { closeDataFolder } from './close-data-folder.ts'

/**
 * The mask drops the file type and keeps the sticky and setgid bits, which some cases expect back,
 * as in '1777'.
 */
const modeOf = (path: string) => (statSync(path).mode & 0o7777).toString(8)

interface Case {
  readonly userDataIsGiven?: boolean
  /**
   * Name of a foreign file to put directly into the data folder, readable by others.
   */
  readonly others?: string
  readonly mode?: number
  readonly isLink?: boolean
}

testOnLinux.each<[folder: string, Case, closed: object]>([
  ['of our own', { userDataIsGiven: false, others: 'notes.txt' }, { userData: '700', backups: '700' }],
  [
    'of our own on another disk',
    { userDataIsGiven: false, isLink: true },
    { userData: '700', backups: '700' },
  ],
  [
    'of our own in a shared place',
    { userDataIsGiven: false, isLink: true, others: 'notes.txt' },
    { userData: '755', backups: '755' },
  ],
  ['named for the shop', {}, { userData: '700', backups: '700' }],
  ['that also holds what others read', { others: 'notes.txt' }, { userData: '755', backups: '755' }],
  ['that everybody may write to', { mode: 0o1777 }, { userData: '1777', backups: '755' }],
  ['of a group', { mode: 0o2775 }, { userData: '2775', backups: '755' }],
])('a data folder %s', (_folder, { userDataIsGiven = true, others, mode = 0o755, isLink }, closed) => {
  const parent = temporaryFolder()
  chmodSync(parent, 0o755)
  const userData = join(parent, 'shop')
  const backups = join(userData, 'retail', 'backups')
  mkdirSync(backups, { recursive: true })
  const database = join(userData, 'brisk-counter.db')
  const copy = join(backups, 'backup-20270301-090000-beef.db')
  // Without `others`, the foreign file lies among the backups under a name that no pattern for
  // databases matches. It must keep its mode even where the folder around it is closed.
  const theirs = join(others ? userData : backups, others ?? 'notes.db')
  for (const file of [database, copy, theirs]) writeFileSync(file, '', { mode: 0o644 })
  // Comes after the subfolders are made: on Linux they would inherit the setgid bit of 2775, and
  // the backups would no longer be 755.
  chmodSync(userData, mode)

  const link = join(parent, 'link')
  symlinkSync(userData, link)
  closeDataFolder({ userData: isLink ? link : userData, userDataIsGiven } as HostFolders)
  expect({ userData: modeOf(userData), backups: modeOf(backups) }).toEqual(closed)
  expect([database, copy].map(modeOf)).toEqual(['600', '600'])
  expect([parent, theirs].map(modeOf)).toEqual(['755', '644'])
})

testOnLinux('what cannot be closed is logged, and the start goes on', () => {
  // This call must return although the mode can't be changed; an exception would fail the test
  // here.
  keepPrivate('/proc/self/status') // refused to root too
  expect(getDiagnostics()[0]).toMatchObject({
    level: 'warn',
    message: expect.stringContaining('may read /proc'),
  })
})
