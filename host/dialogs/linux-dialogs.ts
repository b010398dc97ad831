import { findProgram } from '../find-program.ts'
import type { Command, System } from '../system.ts'
import type { DialogProgram } from './dialog-program.ts'

/** GNOME's dialog program or KDE's, whichever is installed. */
export function linuxDialogs(system: System): DialogProgram | undefined {
  const program = findProgram(system, ['zenity', 'kdialog'])
  if (!program) return undefined
  const environment = utf8Locale(system.environment)
  const command: CommandOf = (title, ...args) => ({
    program,
    args: title === undefined ? args : [`--title=${title}`, ...args],
    environment,
  })
  return program.endsWith('zenity') ? zenity(command) : kdialog(command)
}

type CommandOf = (title: string | undefined, ...args: string[]) => Command

const zenity = (command: CommandOf): DialogProgram => ({
  saveFile: ({ title, proposed, filter }) =>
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
  pathIn: withoutLineEnd,
})

const kdialog = (command: CommandOf): DialogProgram => ({
  saveFile: ({ title, proposed, filter }) =>
    command(
      title,
      '--getsavefilename',
      proposed,
      ...(filter ? [`${filter.name} (*.${filter.extension})`] : []),
    ),
  chooseFolder: ({ title, proposed }) =>
    command(title, '--getexistingdirectory', ...(proposed ? [proposed] : [])),
  // of its questions, only this one preselects "no"
  ask: ({ title, text, yes, no }) =>
    command(title, `--warningyesno=${text}`, `--yes-label=${yes}`, `--no-label=${no}`),
  showError: (title, text) => command(title, `--error=${text}`),
  pathIn: withoutLineEnd,
})

const withoutLineEnd = (output: string): string => output.replace(/\n$/, '')

/** In a locale without UTF-8, the programs refuse or garble Arabic arguments. */
function utf8Locale({ LC_ALL, LC_CTYPE, LANG }: NodeJS.ProcessEnv): Command['environment'] {
  return /utf-?8/i.test(LC_ALL || LC_CTYPE || LANG || '') ? {} : { LC_ALL: 'C.UTF-8' }
}
