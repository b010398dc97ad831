import type { FolderRequest, Question, SaveFileRequest } from '../desktop-host.ts'
import type { Command, Outcome } from '../system.ts'

/**
 * The commands that show each dialog with one program. A command exits with 0 when the user agrees, and with
 * `DECLINED` when they cancel or close it. Texts go in as separate arguments or by the environment, never
 * into a script's text.
 */
export interface DialogProgram {
  saveFile(request: SaveFileRequest): Command
  chooseFolder(request: FolderRequest): Command
  ask(question: YesOrNo): Command
  showError(title: string, text: string): Command
  /** The chosen path in the output of `saveFile` and `chooseFolder`. */
  pathIn(output: string): string
}

export const DECLINED = 1

/** zenity exits with the same code when it never came up. */
export const isDeclined = ({ status, stderr }: Outcome): boolean =>
  status === DECLINED && !/(cannot|failed to) open display|option is not available/i.test(stderr)

/** A question as the programs take it. "No" is preselected. */
interface YesOrNo extends Pick<Question, 'title'> {
  readonly text: string
  readonly yes: string
  readonly no: string
}
