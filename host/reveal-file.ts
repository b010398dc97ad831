import { dirname } from 'node:path'
import { pathToFileURL } from 'node:url'
import { startProgram } from './start-program.ts'

/** Opens the folder of a file in the system's file manager, with the file selected where that can be done. */
export async function revealFile(path: string): Promise<void> {
  switch (process.platform) {
    case 'win32':
      await startProgram('explorer.exe', ['/select,', path])
      break
    case 'darwin':
      await startProgram('open', ['-R', path])
      break
    default:
      if (!(await startProgram('dbus-send', showItemsCall(path))))
        await startProgram('xdg-open', [dirname(path)])
  }
}

const showItemsCall = (path: string): string[] => [
  '--session',
  '--print-reply', // without it the call succeeds where nobody answers
  '--dest=org.freedesktop.FileManager1',
  '/org/freedesktop/FileManager1',
  'org.freedesktop.FileManager1.ShowItems',
  // a comma would begin a second file
  `array:string:${pathToFileURL(path).href.replaceAll(',', '%2C')}`,
  'string:',
]
