/*
 * Works out the folders that the host uses. Data goes to the `--user-data-dir` argument if given,
 * otherwise to the user's profile for an installed build, or to `.data` beside the application.
 * Those paths are settled at once, while documents and desktop are functions that ask the system
 * when first called and fall back to the home folder.
 */
import { existsSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { HostFolders } from './desktop-host.ts'
import { switchValue } from './switch-value.ts'
import type { System } from './system.ts'
import { runInDesk } from './windows/desk.ts'

const productFolder = 'KOLVENPOS'

/** A file in the application's folder that only an installed build has. */
export const INSTALLED_MARKER = 'installed.json'

/**
 * Looks at the disk on each call, so a marker written later counts from the next call on.
 */
export const isInstalled = (application: string): boolean => existsSync(join(application, INSTALLED_MARKER))

type MovableFolders = Omit<HostFolders, 'userData'> & { userData: string }

export function hostFolders(system: System, application: string, args: readonly string[]): MovableFolders {
  const given = switchValue(args, '--user-data-dir')
  const applicationData = applicationDataFolder(system)
  const own = isInstalled(application)
    ? system.path.join(applicationData, productFolder)
    : join(application, '.data')
  return {
    application,
    resources: join(application, 'resources'),
    applicationData,
    userData: given === undefined ? own : resolve(given),
    userDataIsGiven: given !== undefined,
    documents: knownFolder(system, 'Documents'),
    desktop: knownFolder(system, 'Desktop'),
    temporary: tmpdir(),
  }
}

function applicationDataFolder({ platform, environment, home, path }: System): string {
  switch (platform) {
    case 'win32':
      // `||` rather than `??`, so that a variable set to an empty text also leads to the default.
      return environment.APPDATA || path.join(home, 'AppData', 'Roaming')
    case 'darwin':
      return path.join(home, 'Library', 'Application Support')
    default:
      return environment.XDG_CONFIG_HOME || path.join(home, '.config')
  }
}

const patienceMs = 10_000

type KnownFolder = 'Documents' | 'Desktop'

/** Asks the system, because the folder may be redirected to a cloud drive or have a localized name. */
function knownFolder(system: System, name: KnownFolder): () => Promise<string> {
  // Each folder has its own memory. Only a real answer is kept; after a failure, the next call
  // asks again.
  let found: string | undefined
  return async () => {
    found ??= await askForFolder(system, name)
    // without an answer, the usual place is right on most machines
    return found ?? system.path.join(system.home, name)
  }
}

async function askForFolder(system: System, name: KnownFolder): Promise<string | undefined> {
  switch (system.platform) {
    case 'win32':
      // A refusal and ten seconds without an answer both become undefined, so the caller falls
      // back instead of failing.
      return runInDesk(system, 'knownFolder', name, AbortSignal.timeout(patienceMs)).catch(() => undefined)
    case 'darwin':
      return undefined
    default:
      return xdgFolder(system, name)
  }
}

function xdgFolder(system: System, name: KnownFolder): string | undefined {
  const list = join(applicationDataFolder(system), 'user-dirs.dirs')
  if (!existsSync(list)) return undefined
  // For "Desktop" this matches a line such as XDG_DESKTOP_DIR="$HOME/Files" and takes the text
  // between the quotes. The `m` flag lets `^` match at every line.
  const folder = new RegExp(`^XDG_${name.toUpperCase()}_DIR="(.*)"`, 'm').exec(
    readFileSync(list, 'utf8'),
  )?.[1]
  // With the home /home/a, "$HOME/Files" becomes "/home/a/Files". Without an entry the result
  // stays undefined.
  return folder?.replace('$HOME', system.home)
}
