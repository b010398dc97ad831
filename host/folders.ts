import { existsSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { HostFolders } from './desktop-host.ts'
import { runPowerShell } from './powershell.ts'
import { switchValue } from './switch-value.ts'
import type { System } from './system.ts'

const productFolder = 'KOLVENPOS'

/** The installer writes this marker file into the application's folder. */
export const isInstalled = (application: string): boolean => existsSync(join(application, 'installed.json'))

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
    get documents() {
      return knownFolder(system, 'Documents')
    },
    get desktop() {
      return knownFolder(system, 'Desktop')
    },
    temporary: tmpdir(),
  }
}

function applicationDataFolder({ platform, environment, home, path }: System): string {
  switch (platform) {
    case 'win32':
      return environment.APPDATA || path.join(home, 'AppData', 'Roaming')
    case 'darwin':
      return path.join(home, 'Library', 'Application Support')
    default:
      return environment.XDG_CONFIG_HOME || path.join(home, '.config')
  }
}

type KnownFolder = 'Documents' | 'Desktop'

/** Asks the system, because the folder may be redirected to a cloud drive or have a localized name. */
function knownFolder(system: System, name: KnownFolder): string {
  const usual = system.path.join(system.home, name)
  switch (system.platform) {
    case 'win32':
      return windowsFolder(system, name) || usual
    case 'darwin':
      return usual
    default:
      return xdgFolder(system, name) ?? usual
  }
}

/** The names in .NET's `Environment.SpecialFolder`. */
const specialFolders = { Documents: 'MyDocuments', Desktop: 'DesktopDirectory' }

function windowsFolder(system: System, name: KnownFolder): string | undefined {
  try {
    const environment = { KOLVEN_FOLDER: specialFolders[name] }
    return runPowerShell(system, '[Environment]::GetFolderPath($env:KOLVEN_FOLDER)', { environment })
  } catch {
    return undefined // fall back to the default location, which is right on most machines
  }
}

function xdgFolder(system: System, name: KnownFolder): string | undefined {
  const list = join(applicationDataFolder(system), 'user-dirs.dirs')
  if (!existsSync(list)) return undefined
  const folder = new RegExp(`^XDG_${name.toUpperCase()}_DIR="(.*)"`, 'm').exec(
    readFileSync(list, 'utf8'),
  )?.[1]
  return folder?.replace('$HOME', system.home)
}
