import { powerShell } from './powershell.ts'
import { startProgram } from './start-program.ts'
import type { System } from './system.ts'

/** The system would run a program or a script just as it shows a document. */
const VIEWABLE = /\.(pdf|png|jpe?g|webp)$/i

/** Opens a PDF file or a picture in the system's viewer; false on failure and for any other kind of file. */
export async function openFile(system: System, path: string): Promise<boolean> {
  if (!system.path.isAbsolute(path) || !VIEWABLE.test(path)) return false
  switch (system.platform) {
    case 'win32': {
      const environment = { KOLVEN_FILE: path }
      const script = 'Invoke-Item -LiteralPath $env:KOLVEN_FILE'
      return (await system.execute(powerShell(system, script, { environment }))).status === 0
    }
    case 'darwin':
      return startProgram(system, 'open', [path])
    default:
      return startProgram(system, 'xdg-open', [path])
  }
}
