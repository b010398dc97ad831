/*
 * Checks on Linux where `hostFolders` puts the application's data and how it finds the desktop
 * folder. Each test gets a temporary folder that serves as the application's folder and also holds
 * the settings folder, so the user's real settings play no part.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { hostFolders } from './folders.ts'
import { thisSystem } from './this-system.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-folders-'))
  mkdirSync(join(folder, 'config'))
  vi.stubEnv('XDG_CONFIG_HOME', join(folder, 'config'))
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

describe.skipIf(process.platform !== 'linux')('folders', () => {
  test('data goes to .data, to the user profile when installed, or to --user-data-dir', () => {
    expect(hostFolders(thisSystem, folder, []).userData).toBe(join(folder, '.data'))
    writeFileSync(join(folder, 'installed.json'), '{}')
    expect(hostFolders(thisSystem, folder, [])).toMatchObject({
      userData: join(folder, 'config', 'KOLVENPOS'),
      userDataIsGiven: false,
    })
    // The marker file still exists here, so this also shows that the argument outranks an
    // installed build.
    expect(hostFolders(thisSystem, folder, ['--user-data-dir=/srv/till'])).toMatchObject({
      userData: '/srv/till',
      userDataIsGiven: true,
    })
  })

  test('the desktop folder is read from user-dirs.dirs', async () => {
    expect(await hostFolders(thisSystem, folder, []).desktop()).toBe(join(homedir(), 'Desktop'))
    // The comment line comes first on purpose: the entry must be found at the start of a later
    // line.
    writeFileSync(join(folder, 'config', 'user-dirs.dirs'), '# own\nXDG_DESKTOP_DIR="$HOME/سطح المكتب"\n')
    expect(await hostFolders(thisSystem, folder, []).desktop()).toBe(join(homedir(), 'سطح المكتب'))
  })
})
