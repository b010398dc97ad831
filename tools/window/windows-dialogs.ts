import { execFile } from 'node:child_process'
import { rmSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { driveC, windowsCommand } from '../wine/windows-command.ts'
import type { Start } from './service-process.ts'
import type { Dialog } from './system-dialogs.ts'

/** Also the print dialog's OK. */
const SAVE = '1'
const CANCEL = '2'
const YES = '6'

/** Finds the dialogs that an application opens on Windows, one after the other. */
export function windowsDialogs({ folder, environment }: Start): () => Promise<Dialog> {
  let last = '0'
  return async () => {
    const [number = '', place, proposed, ...args] = (await run('find', folder, last)).split(/\r?\n/)
    if (place !== 'in front') throw new Error(`The till's window hides this dialog: ${args.join(', ')}`)
    last = number
    const press = (...how: string[]) => void run('press', number, ...how)
    return {
      args,
      proposed,
      accept(path) {
        // Windows proposes no folder but the one that was used last
        if (proposed) return press(SAVE, path ?? join(environment?.HOME ?? '', 'Documents', proposed))
        if (path) haveDocumentsIn(path)
        press(args.includes('OK') ? SAVE : YES)
      },
      cancel: () => press(CANCEL),
      fail: () => void run('crash', number),
    }
  }
}

/** The dialog for folders can't be told a path, so what it proposes leads there. */
function haveDocumentsIn(folder: string): void {
  const documents = join(driveC, 'users', 'root', 'Documents')
  rmSync(documents, { recursive: true, force: true })
  symlinkSync(join('/host', folder), documents)
}

async function run(...args: string[]): Promise<string> {
  const [program = '', ...rest] = windowsCommand(['Z:\\dialog.exe', ...args])
  return (await promisify(execFile)(program, rest)).stdout
}
