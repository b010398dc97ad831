import { openOnWindows } from './open-on-windows.ts'
import { startProgram } from './start-program.ts'
import type { System } from './system.ts'

/** The system would run a program or a script just as it shows a document. */
const VIEWABLE = /\.(pdf|png|jpe?g|webp)$/i

/** Opens a PDF file or a picture in the system's viewer; false on failure and for any other kind of file. */
export async function openFile(system: System, path: string): Promise<boolean> {
  if (!system.path.isAbsolute(path) || !VIEWABLE.test(path)) return false
  switch (system.platform) {
    case 'win32':
      return openOnWindows(system, path)
    case 'darwin':
      return startProgram(system, 'open', [path])
    default:
      return startProgram(system, 'xdg-open', [path])
  }
}
