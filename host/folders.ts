import { existsSync, readFileSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import type { HostFolders } from './desktop-host.ts'
import { runPowerShell } from './powershell.ts'
import { switchValue } from './switch-value.ts'

const productFolder = 'KOLVENPOS'

/** The installer leaves this file beside the application's own. */
export const isInstalled = (application: string): boolean => existsSync(join(application, 'installed.json'))

type MovableFolders = Omit<HostFolders, 'userData'> & { userData: string }

export function hostFolders(application: string, args: readonly string[]): MovableFolders {
  const given = switchValue(args, '--user-data-dir')
  const applicationData = applicationDataFolder()
  const own = isInstalled(application) ? join(applicationData, productFolder) : join(application, '.data')
  return {
    application,
    resources: join(application, 'resources'),
    applicationData,
    userData: given === undefined ? own : resolve(given),
    userDataIsGiven: given !== undefined,
    get documents() {
      return knownFolder('Documents')
    },
    get desktop() {
      return knownFolder('Desktop')
    },
    temporary: tmpdir(),
  }
}

function applicationDataFolder(): string {
  switch (process.platform) {
    case 'win32':
      return process.env.APPDATA || join(homedir(), 'AppData', 'Roaming')
    case 'darwin':
      return join(homedir(), 'Library', 'Application Support')
    default:
      return process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
  }
}

/** Where the system keeps the folder: it may have moved to a cloud drive, or bear an Arabic name. */
function knownFolder(name: 'Documents' | 'Desktop'): string {
  const usual = join(homedir(), name)
  switch (process.platform) {
    case 'win32':
      return (
        runPowerShell('[Environment]::GetFolderPath($env:KOLVEN_FOLDER)', { KOLVEN_FOLDER: name }) || usual
      )
    case 'darwin':
      return usual
    default:
      return xdgFolder(name) ?? usual
  }
}

function xdgFolder(name: string): string | undefined {
  const list = join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), 'user-dirs.dirs')
  if (!existsSync(list)) return undefined
  const folder = new RegExp(`^XDG_${name.toUpperCase()}_DIR="(.*)"`, 'm').exec(
    readFileSync(list, 'utf8'),
  )?.[1]
  return folder?.replace('$HOME', homedir())
}
