import { findProgram } from './find-program.ts'
import { powerShell } from './powershell.ts'
import type { Command, System } from './system.ts'

/** Shows an error dialog and waits until it is dismissed; always writes to stderr too. */
export async function showError(
  system: System,
  title: string,
  text: string,
  hasDisplay: boolean,
): Promise<void> {
  console.error(`${title}: ${text}`.replaceAll(/\s*\n\s*/g, ' '))
  const dialog = hasDisplay && dialogFor(system, title, text)
  if (!dialog) return
  try {
    const { exitCode } = await system.start(dialog)
    await exitCode
  } catch {
    // no dialog could be started; the text is on stderr
  }
}

/** Title and text go in as separate arguments, environment or stdin, never into a script's text. */
function dialogFor(system: System, title: string, text: string): Command | undefined {
  switch (system.platform) {
    case 'win32':
      return powerShell(
        system,
        "Add-Type -AssemblyName System.Windows.Forms; [void][Windows.Forms.MessageBox]::Show($env:KOLVEN_TEXT, $env:KOLVEN_TITLE, 'OK', 'Error')",
        { environment: { KOLVEN_TITLE: title, KOLVEN_TEXT: text } },
      )
    case 'darwin': {
      const script = [
        'on run argv',
        'display alert (item 1 of argv) message (item 2 of argv) as critical',
        'end run',
      ]
      return { program: 'osascript', args: [...script.flatMap(line => ['-e', line]), title, text] }
    }
    default:
      return linuxDialog(system, title, text)
  }
}

function linuxDialog(system: System, title: string, text: string): Command | undefined {
  const program = findProgram(system, ['zenity', 'kdialog', 'xmessage'])
  if (!program) return undefined
  if (program.endsWith('zenity'))
    return { program, args: ['--error', '--no-markup', `--title=${title}`, `--text=${text}`] }
  if (program.endsWith('kdialog')) return { program, args: ['--title', title, '--error', text] }
  return { program, args: ['-center', '-title', title, '-file', '-'], input: text }
}
