import { startProgram } from './start-program.ts'
import type { System } from './system.ts'
import { runInDesk } from './windows/desk.ts'

/** Opens a file or an address with the program that the user has for it; false when none took it. */
export async function openWithSystem(system: System, target: string): Promise<boolean> {
  switch (system.platform) {
    case 'win32':
      return openOnWindows(system, 'openDocument', target)
    case 'darwin':
      return startProgram(system, 'open', [target])
    default:
      return startProgram(system, 'xdg-open', [target])
  }
}

/** The viewer may be on a server, or be checked for viruses first. */
const patienceMs = 30_000

export const openOnWindows = (
  system: System,
  task: 'openDocument' | 'revealInFolder',
  target: string,
): Promise<boolean> =>
  runInDesk(system, task, target, AbortSignal.timeout(patienceMs)).then(
    () => true,
    () => false,
  )
