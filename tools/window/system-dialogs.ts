import { delimiter, join } from 'node:path'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { installTestZenity, type OpenDialog } from '#host/dialogs/test-zenity.ts'
import { testsWindows } from '../wine/windows-command.ts'
import { eventually, NotYet } from './eventually.ts'
import type { Start } from './service-process.ts'
import { windowsDialogs } from './windows-dialogs.ts'

export type Dialog = Omit<OpenDialog, 'processId'>

export interface SystemDialogs {
  /** What the application is started with. */
  readonly environment: Start['environment']
  /** Waits for the next dialog that the application opens. */
  next(): Promise<Dialog>
}

/** What the page says when a dialog breaks down: on Linux the stories have no display. */
export const dialogBroken = testsWindows ? fileMessages.dialogFailed : fileMessages.noDisplay

/** Windows' own dialogs, or on Linux those of a scripted program. */
export const systemDialogs = (start: Start): SystemDialogs =>
  testsWindows ? { environment: start.environment, next: windowsDialogs(start) } : scriptedDialogs(start)

function scriptedDialogs({ folder, environment }: Start): SystemDialogs {
  const programs = join(folder, 'scripted-programs')
  const zenity = installTestZenity(programs)
  const PATH = programs + delimiter + (environment?.PATH ?? process.env.PATH)
  const next = async () => {
    const dialog = zenity.takeOpenDialog()
    if (!dialog) throw new NotYet('No dialog of the system came up')
    return dialog
  }
  return { environment: { ...environment, PATH }, next: () => eventually(next) }
}
