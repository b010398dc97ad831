import type { System } from '../system.ts'
import { linuxDialogs } from './linux-dialogs.ts'
import type { SystemDialogs } from './system-dialogs.ts'
import { windowsDialogs } from './windows-dialogs.ts'

/** What shows dialogs on this machine, where there is something. */
export const findDialogs = (system: System): SystemDialogs | undefined =>
  system.platform === 'win32' ? windowsDialogs(system) : linuxDialogs(system)
