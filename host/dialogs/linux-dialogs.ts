import { findProgram } from '../find-program.ts'
import type { Command, System } from '../system.ts'
import { utf8Locale } from '../utf8-locale.ts'
import type { DialogProgram } from './dialog-program.ts'

/** zenity's dialogs. KDE's program is no stand-in: its question takes Enter as "yes". */
export function linuxDialogs(system: System): DialogProgram | undefined {
  const program = findProgram(system, ['zenity'])
  if (!program) return undefined
  const environment = utf8Locale(system.environment)
  const command = (title: string, ...args: string[]): Command => ({
    program,
    args: [`--title=${title}`, ...args],
    environment,
  })
  return {
    saveFile: ({ title = 'KOLVENPOS', proposed, filter }) =>
      command(
        title,
        '--file-selection',
        '--save',
        '--confirm-overwrite',
        `--filename=${proposed}`,
        ...(filter ? [`--file-filter=${filter.name} | *.${filter.extension}`] : []),
      ),
    // without the slash, the dialog opens in the folder above
    chooseFolder: ({ title, proposed }) =>
      command(title, '--file-selection', '--directory', ...(proposed ? [`--filename=${proposed}/`] : [])),
    ask: ({ title, text, yes, no }) =>
      command(
        title,
        '--question',
        '--no-markup',
        '--default-cancel',
        `--text=${text}`,
        `--ok-label=${yes}`,
        `--cancel-label=${no}`,
      ),
    showError: (title, text) => command(title, '--error', '--no-markup', `--text=${text}`),
    pathIn: output => output.replace(/\n$/, ''),
  }
}
