import type { FolderRequest, Question, SaveFileRequest } from '../desktop-host.ts'

/**
 * The dialogs of one system. Each rejects with the system's own words when it can't be shown, and when it was ended by
 * `ending`.
 */
export interface SystemDialogs {
  /** Null when the user cancelled. */
  saveFile(request: SaveFileRequest, ending: AbortSignal): Promise<string | null>
  chooseFolder(request: FolderRequest, ending: AbortSignal): Promise<string | null>
  /** True when the user agrees. */
  ask(question: YesOrNo, ending: AbortSignal): Promise<boolean>
  showError(error: ShownError, ending: AbortSignal): Promise<void>
}

export interface ShownError {
  readonly title: string
  readonly text: string
}

/** "No" is preselected, and what closing the dialog stands for. */
export interface YesOrNo extends Pick<Question, 'title'> {
  readonly text: string
  readonly yes: string
  readonly no: string
}
