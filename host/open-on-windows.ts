import type { System } from './system.ts'
import { runInDesk } from './windows/desk.ts'

/** The viewer may be on a server, or be checked for viruses first. */
const patienceMs = 30_000

/** False when Windows has no program for the file or address. */
export const openOnWindows = (
  system: System,
  target: string,
  task: 'openDocument' | 'revealInFolder' = 'openDocument',
): Promise<boolean> =>
  runInDesk(system, task, target, AbortSignal.timeout(patienceMs)).then(
    () => true,
    () => false,
  )
