import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { windowsCommand } from '../wine/windows-command.ts'
import type { Start } from './service-process.ts'
import type { Dialog } from './system-dialogs.ts'

/** Also the print dialog's OK. */
const SAVE = '1'
const CANCEL = '2'
const YES = '6'

/** Finds the dialogs that an application opens on Windows, one after the other. */
export function windowsDialogs({ folder, environment }: Start): () => Promise<Dialog> {
  const documents = join(environment?.HOME ?? '', 'Documents')
  let last = '0'
  return async () => {
    const [number = '', proposed, ...args] = (await run('find', folder, last)).split(/\r?\n/)
    last = number
    const press = (...how: string[]) => void run('press', number, ...how)
    return {
      args,
      proposed,
      accept(path) {
        // Windows proposes no folder but the one that was used last
        const chosen = path ?? (proposed && join(documents, proposed))
        press(proposed || args.includes('OK') ? SAVE : YES, ...(chosen ? [chosen] : []))
      },
      cancel: () => press(CANCEL),
      fail: () => void run('crash', number),
    }
  }
}

async function run(...args: string[]): Promise<string> {
  const [program = '', ...rest] = windowsCommand(['Z:\\dialog.exe', ...args])
  return (await promisify(execFile)(program, rest)).stdout
}
