import { chmodSync, mkdirSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { HostFolders } from '#host/desktop-host.ts'
import { getDiagnostics, keepPrivate } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { closeDataFolder } from './close-data-folder.ts'

const modeOf = (path: string) => (statSync(path).mode & 0o7777).toString(8)

interface Case {
  readonly userDataIsGiven?: boolean
  readonly others?: string
  readonly mode?: number
}

test.each<[folder: string, Case, closed: string]>([
  ['of our own', { userDataIsGiven: false, others: 'notes.txt' }, '700'],
  ['named for the shop', {}, '700'],
  ['that also holds what others read', { others: 'notes.txt' }, '755'],
  ['that everybody may write to', { mode: 0o1777 }, '1777'],
  ['of a group', { mode: 0o2775 }, '2775'],
])('a data folder %s', (_folder, { userDataIsGiven = true, others, mode = 0o755 }, closed) => {
  const parent = temporaryFolder()
  chmodSync(parent, 0o755)
  const userData = join(parent, 'shop')
  mkdirSync(join(userData, 'retail'), { recursive: true })
  for (const name of ['brisk-counter.db', 'brisk-counter.db-wal', others])
    if (name) writeFileSync(join(userData, name), '', { mode: 0o644 })
  chmodSync(userData, mode)

  closeDataFolder({ userData, userDataIsGiven } as HostFolders)
  expect([parent, userData].map(modeOf)).toEqual(['755', closed])
  const ours = ['retail', 'brisk-counter.db', 'brisk-counter.db-wal'].map(name => join(userData, name))
  expect(ours.map(modeOf)).toEqual(['700', '600', '600'])
  if (others) expect(modeOf(join(userData, others))).toBe('644')
})

test('what cannot be closed is logged, and the start goes on', () => {
  keepPrivate('/proc/self/status') // refused to root too
  expect(getDiagnostics()[0]).toMatchObject({
    level: 'warn',
    message: expect.stringContaining('may read /proc'),
  })
})
