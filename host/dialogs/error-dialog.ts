import { writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findProgram } from '../find-program.ts'
import { hasDisplay } from '../has-display.ts'
import { startProgram } from '../start-program.ts'
import type { Command, System } from '../system.ts'
import { findDialogs } from './find-dialogs.ts'

// more would push the dialog's button off the screen
const MOST_LINES = 25
const MOST_CHARACTERS = 1000

/**
 * Shows an error dialog and waits until it is dismissed. All of the text goes to stderr too: there may be no dialog, and
 * it shows only the beginning of a very long one.
 */
export async function showError(
  system: System,
  title: string,
  text: string,
  ending: AbortSignal,
): Promise<void> {
  console.error(`${title}: ${text}`.replaceAll(/\s*\n\s*/g, ' '))
  if (!hasDisplay(system)) return
  const beginning = beginningOf(text)
  const dialogs = findDialogs(system)
  if (dialogs) {
    const shown = dialogs.showError({ title, text: beginning }, ending)
    await shown.catch(async failure => {
      if (ending.aborted) return
      console.error(failure)
      if (system.platform === 'win32') await showInNotepad(system, `${title}\n\n${text}`)
    })
    return
  }
  const plain = plainDialog(system, title, beginning)
  if (plain) await system.execute(plain, ending)
}

/** Every Windows has it, also where a virus scanner took the script that shows our dialogs. */
async function showInNotepad(system: System, text: string): Promise<void> {
  const file = join(tmpdir(), 'KOLVENPOS.txt')
  writeFileSync(file, text)
  const folder = system.environment.SystemRoot || 'C:\\Windows'
  await startProgram(system, system.path.join(folder, 'System32', 'notepad.exe'), [file])
}

function beginningOf(text: string): string {
  const beginning = text.split('\n', MOST_LINES).join('\n').slice(0, MOST_CHARACTERS)
  return beginning === text ? text : `${beginning}…`
}

/** These programs don't show our other dialogs, but they can say why the application doesn't start. */
function plainDialog(system: System, title: string, text: string): Command | undefined {
  if (system.platform === 'darwin') {
    const script = [
      'on run argv',
      'display alert (item 1 of argv) message (item 2 of argv) as critical',
      'end run',
    ]
    return { program: 'osascript', args: [...script.flatMap(line => ['-e', line]), title, text] }
  }
  const program = findProgram(system, ['kdialog', 'xmessage'])
  if (program?.endsWith('kdialog')) return { program, args: ['--title', title, '--error', text] }
  return program ? { program, args: ['-center', '-title', title, '-file', '-'], input: text } : undefined
}
