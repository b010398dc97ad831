/*
 * Sends support requests through a real router to the support handlers and compares the answers,
 * the files and the recorded calls with literal expected values. Each `openSupport` call builds
 * its own desktop folder, router and spies, so two machines can stand side by side in one test.
 * What the tests do share is the mocked deployment settings and the clock, and both are set again
 * before each test. The reports are read back from disk, so their wording, spacing and line order
 * are all fixed here.
 */
import { existsSync, mkdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BackupRecord } from '#contract/backup.ts'
import type { DesktopHost, HostFolders } from '#host/desktop-host.ts'
import { getDiagnostics, RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import '#main/testing/programming-errors.ts'
import { testClient } from '#main/testing/test-client.ts'
import { supportHandlers } from './index.ts'
import { saveForUser } from './save-for-user.ts'

/**
 * `vi.mock` is lifted above the imports, so the object that its factory returns has to be lifted
 * too, or it would not exist yet. The tests change this same object to alter the settings while
 * they run.
 */
const deployment = vi.hoisted(() => ({
  SUPPORT_EMAIL: '',
  SITE_LINKS: { contact: '', privacy: 'https://shop.example/privacy', download: '' },
}))
vi.mock('#common/deployment.ts', () => deployment)

beforeEach(() => {
  // One test blanks this address, so it is put back before each of them.
  deployment.SUPPORT_EMAIL = 'help@shop.example'
  // Without fake timers this replaces only the date; real timers go on, so awaited file work still
  // finishes.
  vi.setSystemTime('2025-01-31T14:23:05.678Z')
})
afterEach(() => {
  vi.useRealTimers()
})

/** The support requests on a machine that has a desktop folder and opens every address, or none. */
function openSupport({ opens = true, databasePath = '/missing/shop.db' } = {}) {
  // The same folder serves as the desktop and as the place of the log. The log itself is not
  // written here, so a test that wants one creates it.
  const desktop = temporaryFolder()
  const openInBrowser = vi.fn(async (_address: string) => opens)
  const revealFile = vi.fn()
  const host = {
    version: '1.4.1',
    installed: true,
    locale: 'ar-SA',
    folders: { desktop: async () => desktop },
  }
  const router = new RequestRouter()
  registerHandlers(
    router,
    supportHandlers({
      host: { ...host, openInBrowser, revealFile } as unknown as DesktopHost,
      logFile: join(desktop, 'kolvenpos.log'),
      databasePath,
      // This text comes back as the `updates` line of the report.
      updateStatus: () => 'not configured',
    }),
  )
  return { desktop, openInBrowser, revealFile, ...testClient(router) }
}

test('a report is saved and shown, and a message to send it with is opened', async () => {
  const { desktop, openInBrowser, revealFile, request } = openSupport()
  // These are 204,799 bytes. With one more byte the tail is 204,800 long, and that byte is the
  // second half of the two-byte `é`. It decodes to U+FFFD, and `lost ` is cut off.
  const lines = `${'.'.repeat(204_798)}\n`
  writeFileSync(join(desktop, 'kolvenpos.log'), `lost é${lines}`) // only half of the last letter fits
  const filePath = join(desktop, 'KOLVENPOS-support-20250131-142305.txt')

  expect(await request('support:export')).toEqual({ filePath, email: 'help@shop.example', mailOpened: true })
  expect(revealFile.mock.calls).toEqual([[filePath]])
  // Line ends must be `%0D%0A` and spaces `%20`, since a plus sign in a mailto address stands for
  // itself. The body names the file without its folder.
  expect(openInBrowser.mock.calls).toEqual([
    [
      'mailto:help@shop.example?subject=KOLVENPOS%20support%20-%20v1.4.1&body=Hello%2C%0D%0A%0D%0A' +
        'I%20need%20help%20with%20KOLVENPOS.%0D%0APlease%20describe%20the%20problem%20here%3A%0D%0A%0D%0A%0D%0A' +
        '(Attach%20the%20file%3A%20KOLVENPOS-support-20250131-142305.txt%20-%20the%20folder%20with%20the%20file%20has%20just%20been%20opened.)',
    ],
  ])
  const report = readFileSync(filePath, 'utf8')
  expect(report).toContain('\ngenerated : 2025-01-31T14:23:05.678Z\nversion   : 1.4.1\n')
  expect(report).toContain('\nupdates   : not configured\n')
  expect(report).toContain('\ndatabase  : present\nbackups   : 0 stored, last never\n')
  expect(report.endsWith(`--- log file (tail) ---\n\uFFFD${lines}`)).toBe(true)
})

test('without an address or a mail program the report is saved all the same', async () => {
  const silent = openSupport({ opens: false })
  expect(await silent.request('support:export')).toMatchObject({ mailOpened: false })

  deployment.SUPPORT_EMAIL = ''
  // This desktop opens every address, so `mailOpened: false` can't come from a failed opening
  // here; the spy confirms that none was tried.
  const { openInBrowser, request } = openSupport()
  const { filePath, mailOpened } = await request('support:export')
  expect(mailOpened).toBe(false)
  expect(openInBrowser).not.toHaveBeenCalled()
  // No log was written for this machine, so the placeholder has to be the very end of the report.
  expect(readFileSync(filePath, 'utf8')).toMatch(/--- log file \(tail\) ---\n\(log file not available\)$/)
})

test('a report is saved in the first writable folder', async () => {
  // A path that is a plain file can't hold another file, so saving to this desktop fails on every
  // platform and the next folder has its turn.
  const file = join(temporaryFolder(), 'no folder')
  writeFileSync(file, '')
  const folders = { desktop: async () => file, temporary: temporaryFolder() } as HostFolders
  const save = (path: string) =>
    saveForUser({ ...folders, documents: async () => path }, 'report.txt', 'all is well')
  const documents = temporaryFolder()
  expect(await save(documents)).toBe(join(documents, 'report.txt'))
  // With the documents folder missing as well, only the temporary one is left. The save before
  // shows that documents goes ahead of it.
  expect(await save('/missing')).toBe(join(folders.temporary, 'report.txt'))
  expect(readFileSync(join(folders.temporary, 'report.txt'), 'utf8')).toBe('all is well')
})

const backup = (createdAt: string): BackupRecord => ({
  id: `backup-${createdAt}`,
  fileName: 'backup.db',
  kind: 'manual',
  sizeBytes: 1,
  checksumSha256: 'a'.repeat(64),
  createdAt,
  createdByUserId: null,
  createdByName: null,
  schemaVersion: 'phase16',
})
const [older, newer] = ['2025-01-29T22:00:00.000Z', '2025-01-30T22:00:00.000Z'] as const

// Sizes are in units of 1,048,576 bytes with one decimal: 1,572,864 gives 1.5 MB. `items: 7` is
// good JSON but no list, so the number of backups becomes a dash.
test.each([
  ['no backup yet', 1_572_864, undefined, 'present, 1.5 MB', '0 stored, last never'],
  ['two backups', 0, { items: [backup(newer), backup(older)] }, 'present, 0.0 MB', `2 stored, last ${newer}`],
  ['a lost database and a spoilt index', undefined, { items: 7 }, 'present', '- stored, last never'],
])('the report describes %s', async (_, size, index, database, backups) => {
  const folder = temporaryFolder()
  const databasePath = join(folder, 'shop.db')
  if (size !== undefined) {
    writeFileSync(databasePath, '')
    // Stretches the empty file to its size without writing the content. The file has to exist
    // first, because truncating doesn't create one.
    truncateSync(databasePath, size)
  }
  if (index) {
    mkdirSync(join(folder, 'backups'))
    writeFileSync(join(folder, 'backups', 'index.json'), JSON.stringify(index))
  }
  const { filePath } = await openSupport({ databasePath }).request('support:export')
  expect(readFileSync(filePath, 'utf8')).toContain(`\ndatabase  : ${database}\nbackups   : ${backups}\n\n`)
  // Making a report must only look: where there was no backup folder before, there is none
  // afterwards.
  expect(existsSync(join(folder, 'backups'))).toBe(index !== undefined)
})

test('a site opens by its name only, and only where it has an address', async () => {
  const { openInBrowser, request } = openSupport()
  // `constructor` and `__proto__` are found on every ordinary object, so a plain lookup by name
  // would return something for them.
  for (const name of ['contact', 'constructor', '__proto__', 'https://evil.example', 7, undefined])
    expect(await request('app:open-site', name)).toEqual({ ok: false })
  expect(openInBrowser).not.toHaveBeenCalled()
  expect(await request('app:open-site', 'privacy')).toEqual({ ok: true })
  expect(openInBrowser.mock.calls).toEqual([['https://shop.example/privacy']])

  expect(await openSupport({ opens: false }).request('app:open-site', 'privacy')).toEqual({ ok: false })
  // The caller learns only that it failed; the diagnostics keep the error under this scope.
  expect(getDiagnostics()).toContainEqual(
    expect.objectContaining({ level: 'error', scope: 'support:open-site' }),
  )
})
