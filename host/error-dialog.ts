import { spawn } from 'node:child_process'
import { findProgram } from './find-program.ts'
import { powerShellArguments } from './powershell.ts'

/** Shows an error to the user and waits until it is read; always writes it on the error stream as well. */
export async function showError(title: string, text: string, hasDisplay: boolean): Promise<void> {
  console.error(`${title}: ${text}`.replaceAll(/\s*\n\s*/g, ' '))
  const dialog = hasDisplay && dialogFor(title, text)
  if (!dialog) return
  const { program, args, environment, input = '' } = dialog
  await new Promise<void>(resolve => {
    const child = spawn(program, args, {
      env: { ...process.env, ...environment },
      stdio: ['pipe', 'ignore', 'ignore'],
      windowsHide: true,
    })
    child.on('close', () => resolve())
    // the error stream has the text
    child.on('error', () => resolve())
    child.stdin.on('error', () => undefined)
    child.stdin.end(input)
  })
}

interface Dialog {
  program: string
  args: string[]
  environment?: Record<string, string>
  input?: string
}

/** Title and text are arguments of their own, or reach the program by its environment or input. */
function dialogFor(title: string, text: string): Dialog | undefined {
  switch (process.platform) {
    case 'win32':
      return {
        program: 'powershell.exe',
        args: powerShellArguments(
          "Add-Type -AssemblyName System.Windows.Forms; [void][Windows.Forms.MessageBox]::Show($env:KOLVEN_TEXT, $env:KOLVEN_TITLE, 'OK', 'Error')",
        ),
        environment: { KOLVEN_TITLE: title, KOLVEN_TEXT: text },
      }
    case 'darwin': {
      const script = [
        'on run argv',
        'display alert (item 1 of argv) message (item 2 of argv) as critical',
        'end run',
      ]
      return { program: 'osascript', args: [...script.flatMap(line => ['-e', line]), title, text] }
    }
    default:
      return linuxDialog(title, text)
  }
}

function linuxDialog(title: string, text: string): Dialog | undefined {
  const program = findProgram(['zenity', 'kdialog', 'xmessage'])
  if (!program) return undefined
  if (program.endsWith('zenity'))
    return { program, args: ['--error', '--no-markup', `--title=${title}`, `--text=${text}`] }
  if (program.endsWith('kdialog')) return { program, args: ['--title', title, '--error', text] }
  return { program, args: ['-center', '-title', title, '-file', '-'], input: text }
}
