import { findProgram } from '../find-program.ts'
import type { Outcome, System } from '../system.ts'
import { utf8Locale } from '../utf8-locale.ts'
import type { SystemDialogs } from './system-dialogs.ts'

/** zenity's dialogs. KDE's program is no stand-in: its question takes Enter as "yes". */
export function linuxDialogs(system: System): SystemDialogs | undefined {
  const program = findProgram(system, ['zenity'])
  if (!program) return undefined
  const environment = utf8Locale(system.environment)

  /** The program's output, or null when the user declined. */
  const show = async (ending: AbortSignal, title: string, ...args: string[]): Promise<string | null> => {
    const command = { program, args: [`--title=${title}`, ...args], environment }
    const outcome = await system.execute(command, ending)
    if (outcome.status === 0) return outcome.stdout.replace(/\n$/, '')
    if (isDeclined(outcome)) return null
    throw new Error(outcome.stderr.trim())
  }

  return {
    saveFile: ({ title = 'KOLVENPOS', proposed, filter }, ending) =>
      show(
        ending,
        title,
        '--file-selection',
        '--save',
        '--confirm-overwrite',
        `--filename=${proposed}`,
        ...(filter ? [`--file-filter=${filter.name} | *.${filter.extension}`] : []),
      ),
    // without the slash, the dialog opens in the folder above
    chooseFolder: ({ title, proposed }, ending) =>
      show(
        ending,
        title,
        '--file-selection',
        '--directory',
        ...(proposed ? [`--filename=${proposed}/`] : []),
      ),
    async ask({ title, text, yes, no }, ending) {
      const labels = [`--ok-label=${yes}`, `--cancel-label=${no}`]
      const question = ['--question', '--no-markup', '--default-cancel', `--text=${text}`, ...labels]
      return (await show(ending, title, ...question)) !== null
    },
    async showError({ title, text }, ending) {
      await show(ending, title, '--error', '--no-markup', `--text=${text}`)
    },
  }
}

/** zenity exits with the same code when it never came up. */
export const isDeclined = ({ status, stderr }: Outcome): boolean =>
  status === 1 && !/(cannot|failed to) open display|option is not available/i.test(stderr)
