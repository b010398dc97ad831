import type { System } from '../system.ts'
import type { DialogProgram } from './dialog-program.ts'
import { linuxDialogs } from './linux-dialogs.ts'
import { windowsDialogs } from './windows-dialogs.ts'

/** The program that shows dialogs on this machine, where there is one. */
export const findDialogs = (system: System): DialogProgram | undefined =>
  system.platform === 'win32' ? windowsDialogs(system) : linuxDialogs(system)
