import { access } from 'node:fs/promises'
import { type HostDialogs, HostFailure, type HostFolders, type SaveFileRequest } from '../desktop-host.ts'
import { hasDisplay } from '../has-display.ts'
import type { System } from '../system.ts'
import { findDialogs } from './find-dialogs.ts'
import type { SystemDialogs } from './system-dialogs.ts'

/** Each dialog is a process of its own. When `ending` is aborted, open ones close and count as cancelled. */
export function createDialogs(
  system: System,
  folders: Pick<HostFolders, 'documents'>,
  ending: AbortSignal,
): HostDialogs {
  const { path } = system
  const failure = (code: 'noDialogProgram' | 'dialogFailed', cause?: string) =>
    new HostFailure({ code: hasDisplay(system) ? code : 'noDisplay' }, cause)

  /** Null when the user declined. The program is looked for every time: it may just have been installed. */
  async function show<Answer>(dialog: (dialogs: SystemDialogs) => Promise<Answer>): Promise<Answer | null> {
    const dialogs = findDialogs(system)
    if (!dialogs) throw failure('noDialogProgram')
    try {
      return await dialog(dialogs)
    } catch (error) {
      if (ending.aborted) return null
      throw failure('dialogFailed', error instanceof Error ? error.message : String(error))
    }
  }

  async function choosePath(
    choose: (dialogs: SystemDialogs) => Promise<string | null>,
  ): Promise<string | null> {
    const chosen = await show(choose)
    if (chosen !== null && !path.isAbsolute(chosen)) throw failure('dialogFailed', `It answered "${chosen}".`)
    return chosen
  }

  /** Windows opens the folder that was used last; zenity would open our working folder. */
  async function withFolder(proposed: string): Promise<string> {
    if (system.platform === 'win32' || path.isAbsolute(proposed)) return proposed
    const documents = await folders.documents()
    return path.join((await exists(documents)) ? documents : system.home, proposed)
  }

  async function saveFile(request: SaveFileRequest): Promise<string | null> {
    const proposed = await withFolder(request.proposed)
    const chosen = await choosePath(dialogs => dialogs.saveFile({ ...request, proposed }, ending))
    const suffix = request.filter ? `.${request.filter.extension}` : ''
    if (chosen === null || chosen.toLowerCase().endsWith(suffix.toLowerCase())) return chosen
    const completed = chosen + suffix
    // the dialog has only checked the name as typed, so it comes again to ask about replacing this one
    return (await exists(completed)) ? saveFile({ ...request, proposed: completed }) : completed
  }

  return {
    saveFile,
    chooseFolder: request => choosePath(dialogs => dialogs.chooseFolder(request, ending)),
    async ask({ title, message, detail, buttons, cancelButton }) {
      const other = cancelButton === 0 ? 1 : 0
      const text = detail ? `${message}\n\n${detail}` : message
      const question = { title, text, yes: buttons[other], no: buttons[cancelButton] }
      return (await show(dialogs => dialogs.ask(question, ending))) ? other : cancelButton
    },
  }
}

const exists = (path: string): Promise<boolean> =>
  access(path).then(
    () => true,
    () => false,
  )
