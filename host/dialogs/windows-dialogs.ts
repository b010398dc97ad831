/*
 * Turns each dialog request into a named operation of `runInDesk`, whose promise is handed on as
 * it is, failures included. Only saving needs preparation: the proposed path is split into folder
 * and name.
 */
import type { System } from '../system.ts'
import { runInDesk } from '../windows/desk.ts'
import type { SystemDialogs } from './system-dialogs.ts'

export function windowsDialogs(system: System): SystemDialogs {
  const { path } = system
  return {
    saveFile: ({ title, proposed, filter }, ending) => {
      // A bare "a.xlsx" names no folder; `dirname` would make it ".".
      const folder = path.isAbsolute(proposed) ? path.dirname(proposed) : ''
      const file = { title, folder, name: path.basename(proposed), filter }
      return runInDesk(system, 'chooseFileToSave', file, ending)
    },
    chooseFolder: ({ title, proposed }, ending) =>
      runInDesk(system, 'chooseFolder', { title, proposed }, ending),
    ask: (question, ending) => runInDesk(system, 'askQuestion', question, ending),
    showError: (error, ending) => runInDesk(system, 'showError', error, ending),
  }
}
