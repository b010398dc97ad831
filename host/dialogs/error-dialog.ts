import { findProgram } from '../find-program.ts'
import { hasDisplay } from '../has-display.ts'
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
    await shown.catch(failure => ending.aborted || console.error(failure))
    return
  }
  const plain = plainDialog(system, title, beginning)
  if (plain) await system.execute(plain, ending)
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
