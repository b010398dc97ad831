import { dirname } from 'node:path'
import { pathToFileURL } from 'node:url'
import { openOnWindows, openWithSystem } from './open-with-system.ts'
import { startProgram } from './start-program.ts'
import type { System } from './system.ts'

/** Opens the folder of a file in the system's file manager, with the file selected where that can be done. */
export async function revealFile(system: System, path: string): Promise<void> {
  switch (system.platform) {
    case 'win32':
      await openOnWindows(system, 'revealInFolder', path)
      break
    case 'darwin':
      await startProgram(system, 'open', ['-R', path])
      break
    default:
      if (!(await startProgram(system, 'dbus-send', showItemsCall(path))))
        await openWithSystem(system, dirname(path))
  }
}

const showItemsCall = (path: string): string[] => [
  '--session',
  '--print-reply', // without it the call succeeds even when no file manager is running
  '--dest=org.freedesktop.FileManager1',
  '/org/freedesktop/FileManager1',
  'org.freedesktop.FileManager1.ShowItems',
  // dbus-send splits arrays at commas
  `array:string:${pathToFileURL(path).href.replaceAll(',', '%2C')}`,
  'string:',
]
