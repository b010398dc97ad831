import { dirname, join } from 'node:path'
import type { System } from './system.ts'

/** The program of an installation that starts its newest version. It stands above the folder of all versions. */
export const launcherOf = ({ platform }: Pick<System, 'platform'>, application: string): string =>
  join(dirname(dirname(application)), platform === 'win32' ? 'KOLVENPOS.exe' : 'KOLVENPOS')
